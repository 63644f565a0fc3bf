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
import { catchError, of } from 'rxjs';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { guardUnsavedChanges } from '@app/blocks/unsaved-page-changes';
import { Popup } from '@app/blocks/popup/popup';
import { toSortableDate } from '@app/services/dates';
import { Dialogs } from '@app/services/dialogs';
import { serverResource } from '@app/services/server-resource';
import { isLink } from '@app/services/open-link';
import { phoneLayout } from '@app/services/phone/device';
import { htmlToText } from '@app/services/html-to-text';
import { Entry, Helpdesk } from '../helpdesk';
import { recordVoice, VoiceRecording } from './voice-recording';

/** The messages of a ticket, and a form to reply with text, files or a voice recording. Recreated for each ticket. */
@Component({
  selector: 'app-conversation',
  imports: [ResourceStatusComponent, IonButton, IonIcon],
  templateUrl: './conversation.component.html',
  styleUrl: './conversation.component.css',
})
export class ConversationComponent {
  private readonly dialogs = inject(Dialogs);
  private readonly helpdesk = inject(Helpdesk);

  readonly ticket = input.required<string>();
  /** Error message if there is no microphone, or the user doesn't allow its use. */
  readonly noMicrophone = input.required<string>();
  /**
   * Whether this is beside the list of tickets. If so, it shows an acknowledgement, and single files can be removed.
   */
  readonly inTab = input(false, { transform: booleanAttribute });
  /** The unsent text. The parent can pass a signal to keep it while another ticket is open. */
  readonly draft = input(signal(''));
  /** URL of a picture that the user has pressed. */
  readonly enlarged = output<string>();

  protected readonly entries = serverResource<Entry[]>(
    () => this.helpdesk.conversation(this.ticket(), this.inTab()).pipe(catchError(() => of(null))),
    [],
  );
  protected readonly messages = computed(() => this.entries.value().map(toMessage));
  protected readonly isAcknowledged = computed(() => this.inTab() && this.messages().length === 1);

  protected readonly files = signal<readonly File[]>([]);
  protected readonly chosenName = signal('');
  protected readonly isSending = signal(false);
  protected readonly voice = signal<VoiceRecording | 'asked' | undefined>(undefined);
  /** Whether there are unsent files or a recording, which are lost when this conversation closes. */
  readonly holdsFiles = computed(() => !!this.files().length || !!this.voice());
  readonly holdsReply = computed(() => this.holdsFiles() || !!this.draft()());
  /** The text that is being sent. The user may continue typing after it. */
  private readonly sent = signal('');
  protected readonly canSend = computed(() => !this.isSending() && (!!this.draft()() || !!this.files().length));

  private readonly field = viewChild.required<ElementRef<HTMLElement>>('reply');
  private readonly list = viewChild<ElementRef<HTMLElement>>('list');
  private isLeft = false;

  constructor() {
    const isSending = () => !!this.sent() && this.sent() === this.draft()() && !this.holdsFiles();
    // A popup would stay open until the helpdesk responds, which may take minutes. So it asks the user instead.
    const isInPopup = !!inject(Popup, { optional: true });
    guardUnsavedChanges({ hasUnsavedChanges: this.holdsReply, isSending: isInPopup ? undefined : isSending });
    afterRenderEffect(() => {
      const list = this.messages().length && this.list()?.nativeElement;
      if (list) list.scrollTop = list.scrollHeight;
    });
    inject(DestroyRef).onDestroy(() => {
      this.isLeft = true;
      const voice = this.voice();
      if (typeof voice === 'object') voice.drop();
    });
  }

  protected attach(chooser: HTMLInputElement) {
    const chosen = [...chooser.files!];
    if (!chosen.length) return;
    this.chosenName.set(chooser.value.split('\\').at(-1)!);
    this.files.update(files => [...files, ...chosen]);
    chooser.value = '';
  }

  protected remove(file: File) {
    this.files.update(files => files.filter(other => other !== file));
  }

  /**
   * Sends the files if there are any, otherwise the text. The text stays in the field until it is sent by itself.
   * Anything typed while a text is being sent stays too.
   */
  protected async send() {
    if (!this.canSend()) return;
    const [files, draft] = [this.files(), this.draft()];
    const text = draft();
    this.focusTextField();
    if (files.length) {
      if (await this.reply(files)) this.files.update(held => held.filter(file => !files.includes(file)));
    } else {
      this.sent.set(text);
      if (await this.reply(text)) draft.update(held => (held.startsWith(text) ? held.slice(text.length) : held));
      this.sent.set('');
    }
  }

  protected async record() {
    this.voice.set('asked');
    this.focusTextField();
    try {
      const voice = await recordVoice();
      if (this.isLeft) voice.drop();
      else this.voice.set(voice);
    } catch {
      this.voice.set(undefined);
      void this.dialogs.presentToast(this.noMicrophone(), 'refusal');
    }
  }

  /** Stops the recording and sends it. If that fails, adds it to the files, so that the user can retry. */
  protected async stop(voice: VoiceRecording) {
    this.voice.set(undefined);
    this.isSending.set(true);
    this.focusTextField();
    const file = await voice.stop().catch(() => undefined);
    if (file && !(await this.reply([file]))) this.files.update(files => [...files, file]);
    if (!file) void this.dialogs.presentToast('Please try again', 'refusal');
    this.isSending.set(false);
  }

  /**
   * Returns the focus to the text field, because the pressed button is disabled. Not on phones: the keyboard would
   * open.
   */
  private focusTextField() {
    if (!phoneLayout.matches) this.field().nativeElement.focus();
  }

  /** Replies without a confirmation, which may have been added. `length` is the number of messages before the reply. */
  private unconfirmedReplies: readonly { content: string | readonly File[]; length: number }[] = [];

  /**
   * Sends a reply and returns whether it was added. On a retry, first checks whether the earlier attempt has succeeded,
   * so that the reply isn't added twice.
   */
  private async reply(content: string | readonly File[]) {
    this.isSending.set(true);
    const ticket = this.ticket();
    const earlierAttempt = this.unconfirmedReplies.find(reply => isSame(reply.content, content));
    const length = this.entries.loaded() ? this.entries.value().length : Infinity;
    const isAlreadyAdded =
      !!earlierAttempt &&
      (await this.helpdesk.responseOrUndefined(this.helpdesk.hasReply(ticket, content, earlierAttempt.length)));
    const isAdded =
      isAlreadyAdded === false
        ? await this.helpdesk.responseOrUndefined(this.helpdesk.reply(ticket, content))
        : isAlreadyAdded;
    const others = this.unconfirmedReplies.filter(reply => reply !== earlierAttempt);
    this.unconfirmedReplies = isAdded ? others : [...others, earlierAttempt ?? { content, length }];
    this.isSending.set(false);
    // Reload after a failure too: the reply may have been added although the response was lost.
    if (!this.isLeft) this.entries.reload();
    if (isAdded === undefined) return false;
    if (isAdded) void this.dialogs.presentToast('Sent successfully', 'success');
    else void this.dialogs.presentToast('Please try again', 'refusal');
    return isAdded;
  }
}

function isSame(...contents: (string | readonly File[])[]) {
  const [one, other] = contents.map(content => [content].flat());
  return one.length === other.length && one.every((part, at) => part === other[at]);
}

/** Prepares a message for the template. Replies with files have "." as their text, which is left out. */
function toMessage({ author, body, created_at, attachments: attached }: Entry) {
  const attachments = attached ?? [];
  return {
    author,
    time: toSortableDate(created_at),
    text: attachments.length && body === '.' ? '' : htmlToText(body ?? ''),
    attachments: attachments.map(attachment => {
      const url = Object.values(attachment).find(isLink);
      return { name: attachment.name || url, url, kind: attachment.content_type?.split('/')[0] };
    }),
  };
}
