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

/** What was said about a ticket, and the means to reply: a text, files, or the own voice. Made anew for each ticket. */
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
  /** Said when there is no microphone, or the user does not allow it. */
  readonly noMicrophone = input.required<string>();
  /** As beside the list of tickets: says whether the helpdesk has taken notice, and lets go of single files. */
  readonly inTab = input(false, { transform: booleanAttribute });
  /** What is typed, for those who keep it while another ticket is looked at. */
  readonly draft = input(signal(''));
  /** Pictures that are pressed. */
  readonly enlarged = output<string>();

  protected readonly entries = serverResource<Entry[]>(
    () => this.helpdesk.conversation(this.ticket(), this.inTab()).pipe(catchError(() => of(null))),
    [],
  );
  protected readonly messages = computed(() => this.entries.value().map(messageOf));
  protected readonly isAcknowledged = computed(() => this.inTab() && this.messages().length === 1);

  protected readonly files = signal<readonly File[]>([]);
  protected readonly chosenName = signal('');
  protected readonly isSending = signal(false);
  protected readonly voice = signal<VoiceRecording | 'asked' | undefined>(undefined);
  /** Whether there are files or a recording, which end with this conversation. */
  readonly holdsFiles = computed(() => !!this.files().length || !!this.voice());
  readonly holdsReply = computed(() => this.holdsFiles() || !!this.draft()());
  /** The text that is on its way. More may be typed behind it. */
  private readonly sent = signal('');
  protected readonly canSend = computed(() => !this.isSending() && (!!this.draft()() || !!this.files().length));

  private readonly field = viewChild.required<ElementRef<HTMLElement>>('reply');
  private readonly list = viewChild<ElementRef<HTMLElement>>('list');
  private isLeft = false;

  constructor() {
    const isSending = () => !!this.sent() && this.sent() === this.draft()() && !this.holdsFiles();
    // A popup would keep him until the helpdesk has answered, which may take minutes.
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
   * Files go first, without the text, which stays for a reply of its own. So does what is typed behind a text while that
   * is on its way.
   */
  protected async send() {
    if (!this.canSend()) return;
    const [files, draft] = [this.files(), this.draft()];
    const text = draft();
    this.goOn();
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
    this.goOn();
    try {
      const voice = await recordVoice();
      if (this.isLeft) voice.drop();
      else this.voice.set(voice);
    } catch {
      this.voice.set(undefined);
      void this.dialogs.presentToast(this.noMicrophone(), 'refusal');
    }
  }

  /** A recording that does not arrive waits among the files for another try. */
  protected async stop(voice: VoiceRecording) {
    this.voice.set(undefined);
    this.isSending.set(true);
    this.goOn();
    const file = await voice.stop().catch(() => undefined);
    if (file && !(await this.reply([file]))) this.files.update(files => [...files, file]);
    if (!file) void this.dialogs.presentToast('Please try again', 'refusal');
    this.isSending.set(false);
  }

  /** The button has to wait. A phone's keyboard would cover the conversation. */
  private goOn() {
    if (!phoneLayout.matches) this.field().nativeElement.focus();
  }

  /** Replies that may have joined without a word of it, and how long the conversation was before each. */
  private lost: readonly { content: string | readonly File[]; length: number }[] = [];

  /** Tells whether the reply has joined this conversation. One that may have done so before is looked for first. */
  private async reply(content: string | readonly File[]) {
    this.isSending.set(true);
    const ticket = this.ticket();
    const before = this.lost.find(reply => isSame(reply.content, content));
    const length = this.entries.loaded() ? this.entries.value().length : Infinity;
    const isThere = !!before && (await this.helpdesk.answerOf(this.helpdesk.hasReply(ticket, content, before.length)));
    const isAdded = isThere === false ? await this.helpdesk.answerOf(this.helpdesk.reply(ticket, content)) : isThere;
    const others = this.lost.filter(reply => reply !== before);
    this.lost = isAdded ? others : [...others, before ?? { content, length }];
    this.isSending.set(false);
    // A reply whose answer was lost may have joined it too.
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

/** Replies with files have a lone full stop for a text. */
function messageOf({ author, body, created_at, attachments: attached }: Entry) {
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
