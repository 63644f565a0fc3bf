import { inject, Injectable } from '@angular/core';
import { firstValueFrom, Observable } from 'rxjs';
import { FailureRecord } from '@app/services/ajax.service';
import { CommonService } from '@app/services/common.service';
import { parseJson } from '@app/services/session';

/** What a server said. Nothing at all is a kind of its own, never a yes. */
export type Reply<T = unknown> = { answered: false } | { answered: true; value: T; text: string };

const isFailure = (delivered: unknown): delivered is FailureRecord =>
  typeof delivered === 'object' && delivered !== null && 'statusText' in delivered && 'status' in delivered;

/**
 * Reads whatever the REST client delivers: JSON, plain text, JSON inside text, null, or a failure record, whose
 * status 200 means a plain text where JSON was expected.
 */
export function readReply<T>(delivered: T | FailureRecord | null | undefined): Reply<T> {
  if (delivered === null || delivered === undefined) return { answered: false };
  if (isFailure(delivered)) {
    if (delivered.status !== 200) return { answered: false };
    return readReply<T>((delivered.error as { text?: T } | null)?.text ?? ('' as T));
  }
  const value = typeof delivered === 'string' ? (parseJson<T>(delivered) ?? delivered) : delivered;
  return { answered: true, value, text: textOf(value) };
}

function textOf(value: unknown) {
  if (typeof value === 'string') return value;
  const message = (value as { message?: unknown } | null)?.message;
  return typeof message === 'string' ? message : '';
}

export interface Expected<T> {
  /**
   * The server's word for yes, or a table from its words to the text shown to the user. An empty text shows
   * nothing. Where the answer's text does not decide, a test of the whole answer with the text to show.
   */
  accepted: string | Record<string, string> | { when: (value: T) => boolean; say?: string };
  /** Texts shown in place of the server's own refusals. */
  refused?: Record<string, string> | string;
  /** Shown when the server does not answer, in place of the usual text. */
  silence?: string;
  by?: 'alert' | 'toast';
  /** How a refusal is shown, where it differs. */
  refusedBy?: 'alert' | 'toast';
  /** Off for requests that should not cover the screen. */
  loader?: boolean;
}

/** Sends a request, judges the answer, and tells the user. */
@Injectable({ providedIn: 'root' })
export class Answers {
  private readonly common = inject(CommonService);

  /** Tells whether the server accepted. The user has seen the outcome by then. */
  async tell<T>(request: Observable<T | FailureRecord | null>, expected: Expected<T>): Promise<boolean> {
    const { by = 'alert', refusedBy = by, loader = true } = expected;
    const reply = readReply(await (loader ? this.behindLoader(request) : firstValueFrom(request)));
    if (!reply.answered) {
      await this.common.presentToast(expected.silence ?? 'The server did not answer. Please try again.');
      return false;
    }
    const said = acceptedText(reply.value, reply.text, expected.accepted);
    if (said !== undefined) await this.show(said, by);
    else await this.show(refusalText(reply.text, expected.refused), refusedBy);
    return said !== undefined;
  }

  /** Sends a request behind the app-wide loader. */
  async behindLoader<T>(request: Observable<T>) {
    await this.common.presentLoader();
    try {
      return await firstValueFrom(request);
    } finally {
      await this.common.dismissLoader();
    }
  }

  private async show(text: string, by: 'alert' | 'toast') {
    if (text) await (by === 'alert' ? this.common.showConfirm(text) : this.common.presentToast(text));
  }
}

/** The text to show for a yes; nothing for a no. */
function acceptedText<T>(value: T, text: string, accepted: Expected<T>['accepted']) {
  if (typeof accepted === 'string') return text === accepted ? text : undefined;
  if (typeof accepted.when === 'function') return accepted.when(value) ? (accepted.say ?? text) : undefined;
  return Object.hasOwn(accepted, text) ? (accepted as Record<string, string>)[text] : undefined;
}

const refusalText = (text: string, refused: Expected<unknown>['refused']) =>
  typeof refused === 'string' ? refused : (refused?.[text] ?? text);
