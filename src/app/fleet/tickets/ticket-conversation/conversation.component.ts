import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { catchError, of, tap } from 'rxjs';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { guardUnsavedChanges } from '@app/blocks/unsaved-page-changes';
import { Popup } from '@app/blocks/popup/popup';
import { toSortableDate } from '@app/services/dates';
import { Dialogs } from '@app/services/dialogs';
import { serverResource } from '@app/services/server-resource';
import { isLink } from '@app/services/open-link';
import { phoneLayout } from '@app/services/phone/device';
import { htmlToText } from '@app/services/html-to-text';
import { Attachment, TicketMessage, filesOnlyText, Helpdesk, ReplyContent } from '../helpdesk';
import { startVoiceRecording, VoiceRecording } from './voice-recording';

/**
 * A ticket's conversation and the reply form, which sends text, files or voice recordings. Parent components create a
 * new instance for each ticket.
 */
@Component({
  selector: 'app-conversation',
  imports: [ResourceStatusComponent, IonButton, IonIcon],
  templateUrl: './conversation.component.html',
  styleUrl: './conversation.component.css',
})
export class ConversationComponent {
  private readonly dialogs = inject(Dialogs);
  private readonly helpdesk = inject(Helpdesk);

  readonly ticketId = input.required<string>();
  /** Shown if recording can't start, usually because there's no microphone or the user denied access to it. */
  readonly noMicrophoneMessage = input.required<string>();
  /**
   * Whether the conversation was opened from the ticket list rather than on its own page. Users can then remove
   * individual files from their reply, but can't enlarge pictures. While there's only one message, we also confirm that
   * the helpdesk has received the ticket.
   */
  readonly inTab = input(false, { transform: booleanAttribute });
  /** The unsent text. The parent can pass a signal to keep it while another ticket is open. */
  readonly draft = input(signal(''));
  /** Emits a picture's URL when the user presses it. */
  readonly picturePressed = output<string>();

  /** Whether `conversation` contains all messages, and not just those of the first pages. */
  private hasAllMessages = false;
  protected readonly conversation = serverResource<TicketMessage[]>(() => {
    const messages = this.helpdesk.loadConversation(this.ticketId(), { checksSecondPage: this.inTab() });
    return messages.pipe(
      tap({ next: () => (this.hasAllMessages = false), complete: () => (this.hasAllMessages = true) }),
      catchError(() => of(null)),
    );
  }, []);
  protected readonly messages = computed(() => this.conversation.value().map(toShownMessage));
  protected readonly isAcknowledged = computed(() => this.inTab() && this.messages().length === 1);

  protected readonly draftText = computed(() => this.draft()());
  protected readonly files = signal<readonly File[]>([]);
  protected readonly lastFileName = signal('');
  protected readonly recording = signal<VoiceRecording | 'starting' | undefined>(undefined);
  protected readonly isSending = signal(false);
  protected readonly canSend = computed(() => !this.isSending() && (!!this.draftText() || !!this.files().length));
  /** The text being sent. The user can keep typing in the meantime, so the draft may already have changed. */
  private readonly textInFlight = signal('');

  /**
   * Whether the reply has unsent files or a recording in progress. Unlike the text, which the parent can keep, these
   * are lost when the conversation closes.
   */
  readonly hasUnsentFiles = computed(() => !!this.files().length || !!this.recording());
  readonly hasUnsentReply = computed(() => this.hasUnsentFiles() || !!this.draftText());

  private readonly textField = viewChild.required<ElementRef<HTMLElement>>('reply');
  private readonly messageList = viewChild<ElementRef<HTMLElement>>('list');
  /**
   * Replies that the helpdesk hasn't confirmed. They may have been added anyway, so we check before sending them again.
   */
  private readonly unconfirmedReplies = new Set<UnconfirmedReply>();
  private isDestroyed = false;

  constructor() {
    this.warnBeforeLosingReply();
    afterRenderEffect(() => {
      const hasMessages = this.messages().length > 0;
      const list = this.messageList()?.nativeElement;
      if (hasMessages && list) list.scrollTop = list.scrollHeight;
    });
    inject(DestroyRef).onDestroy(() => {
      this.isDestroyed = true;
      const recording = this.recording();
      if (typeof recording === 'object') recording.discard();
    });
  }

  private warnBeforeLosingReply() {
    const isWholeReplyInFlight = () =>
      !!this.textInFlight() && this.textInFlight() === this.draftText() && !this.hasUnsentFiles();
    // If we passed `isSending` in a popup, Escape, the back button and a tap outside would do nothing until the
    // helpdesk responds, which may take minutes. Without it, they ask the user whether to leave.
    const isInPopup = !!inject(Popup, { optional: true });
    guardUnsavedChanges({
      hasUnsavedChanges: this.hasUnsentReply,
      isSending: isInPopup ? undefined : isWholeReplyInFlight,
    });
  }

  protected attachFiles(fileInput: HTMLInputElement) {
    const newFiles = [...fileInput.files!];
    if (!newFiles.length) return;
    // Browsers put "C:\fakepath\" in front of the file name.
    this.lastFileName.set(fileInput.value.split('\\').at(-1)!);
    this.files.update(files => [...files, ...newFiles]);
    // Reset the input. Otherwise, choosing the same file again wouldn't trigger a `change` event.
    fileInput.value = '';
  }

  protected removeFile(removedFile: File) {
    this.files.update(files => files.filter(file => file !== removedFile));
  }

  /**
   * Sends the attached files, or the text if there are no files. If there are both, the text stays in the field and has
   * to be sent separately.
   */
  protected async send() {
    if (!this.canSend()) return;
    this.focusTextField();
    if (this.files().length) await this.sendFiles();
    else await this.sendText();
  }

  private async sendFiles() {
    const sentFiles = this.files();
    const isSent = await this.sendReply(sentFiles);
    if (isSent) this.files.update(files => files.filter(file => !sentFiles.includes(file)));
  }

  /**
   * Sends the text, and removes it from the field once the reply has been added. Anything the user has typed after it
   * stays.
   */
  private async sendText() {
    const draft = this.draft();
    const sentText = draft();
    this.textInFlight.set(sentText);
    const isSent = await this.sendReply(sentText);
    if (isSent) draft.update(text => (text.startsWith(sentText) ? text.slice(sentText.length) : text));
    this.textInFlight.set('');
  }

  protected async startRecording() {
    this.recording.set('starting');
    this.focusTextField();
    try {
      const recording = await startVoiceRecording();
      if (this.isDestroyed) recording.discard();
      else this.recording.set(recording);
    } catch {
      this.recording.set(undefined);
      void this.dialogs.presentToast(this.noMicrophoneMessage(), 'error');
    }
  }

  /**
   * Stops the recording and sends it. If sending fails, attaches the recording to the reply so that the user can try
   * again.
   */
  protected async stopAndSendRecording(recording: VoiceRecording) {
    this.recording.set(undefined);
    this.isSending.set(true);
    this.focusTextField();
    const file = await recording.stop().catch(() => undefined);
    if (file) {
      const isSent = await this.sendReply([file]);
      if (!isSent) this.files.update(files => [...files, file]);
    } else {
      void this.dialogs.presentToast('Please try again', 'error');
    }
    this.isSending.set(false);
  }

  /**
   * Moves the focus to the text field, because the button that the user pressed gets disabled or replaced. Skipped on
   * phones, where this would open the keyboard.
   */
  private focusTextField() {
    if (!phoneLayout.matches) this.textField().nativeElement.focus();
  }

  /** Sends a reply, then reloads the conversation. Returns `true` only if we know that the reply was added. */
  private async sendReply(content: ReplyContent) {
    this.isSending.set(true);
    const outcome = await this.addReplyOnce(content);
    this.isSending.set(false);
    // Reload even after a failure, because the reply may have been added and only the response got lost.
    if (!this.isDestroyed) this.conversation.reload();
    if (outcome === 'added') void this.dialogs.presentToast('Sent successfully', 'success');
    // For 'no response', the ticket service has usually shown an error already. There's one exception: if we check
    // whether an earlier attempt worked and get an invalid response, no message appears.
    if (outcome === 'refused') void this.dialogs.presentToast('Please try again', 'error');
    return outcome === 'added';
  }

  /**
   * Adds a reply. If an earlier attempt to send the same reply wasn't confirmed, first checks whether it was added
   * after all, to avoid a duplicate.
   */
  private async addReplyOnce(content: ReplyContent): Promise<ReplyOutcome> {
    const earlierAttempt = [...this.unconfirmedReplies].find(reply => isSameContent(reply.content, content));
    if (!earlierAttempt) return this.addReply({ content, earlierMessageCount: this.countMessages() });

    const { earlierMessageCount } = earlierAttempt;
    const wasAdded = await this.helpdesk.tryRequest(
      this.helpdesk.hasReply(this.ticketId(), content, earlierMessageCount),
    );
    if (wasAdded === undefined) return 'no response';
    if (!wasAdded) return this.addReply(earlierAttempt);
    this.unconfirmedReplies.delete(earlierAttempt);
    return 'added';
  }

  private async addReply(reply: UnconfirmedReply): Promise<ReplyOutcome> {
    this.unconfirmedReplies.add(reply);
    const isAdded = await this.helpdesk.tryRequest(this.helpdesk.addReply(this.ticketId(), reply.content));
    if (isAdded === undefined) return 'no response';
    if (!isAdded) return 'refused';
    this.unconfirmedReplies.delete(reply);
    return 'added';
  }

  /**
   * Returns the number of messages. If they haven't all loaded, returns `Infinity`, so that a retry doesn't mistake an
   * older message for the reply.
   */
  private countMessages() {
    return this.hasAllMessages ? this.conversation.value().length : Infinity;
  }
}

type ReplyOutcome = 'added' | 'refused' | 'no response';

interface UnconfirmedReply {
  content: ReplyContent;
  /** How many messages there were before the first attempt. A retry only looks for the reply among later ones. */
  earlierMessageCount: number;
}

function isSameContent(first: ReplyContent, second: ReplyContent) {
  if (typeof first === 'string' || typeof second === 'string') return first === second;
  return first.length === second.length && first.every((file, i) => file === second[i]);
}

function toShownMessage({ author, body, created_at, attachments }: TicketMessage) {
  const files = attachments ?? [];
  const hasText = !files.length || body !== filesOnlyText;
  return {
    author,
    time: toSortableDate(created_at),
    text: hasText ? htmlToText(body ?? '') : '',
    attachments: files.map(toShownAttachment),
  };
}

function toShownAttachment(attachment: Attachment) {
  // The URL's key varies, so use the first value that is a web address.
  const url = Object.values(attachment).find(isLink);
  const mediaType = attachment.content_type?.split('/')[0];
  return { name: attachment.name || url, url, mediaType };
}
