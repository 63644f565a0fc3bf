import { inject, Injectable } from '@angular/core';
import { firstValueFrom, from, mergeAll, Observable, toArray } from 'rxjs';
import { FailureRecord } from '@app/services/server/ajax.service';
import { CommonService } from '@app/services/common.service';
import { parseJson } from '@app/services/session/session';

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

/** A browser sends hardly more at the same time, and gives up on thousands. */
const atOnce = 6;

/** Sends a request, judges the answer, and tells the user. */
@Injectable({ providedIn: 'root' })
export class Answers {
  private readonly common = inject(CommonService);

  /** Tells whether the server accepted. The user has seen the outcome by then. */
  async tell<T>(request: Observable<T | FailureRecord | null>, expected: Expected<T>): Promise<boolean> {
    return (await this.accepted([request], expected)).length > 0;
  }

  /**
   * The answers that were a yes, to one request or to several of one kind. However many say the same, the user reads
   * it once.
   */
  async accepted<T>(requests: Observable<T | FailureRecord | null>[], expected: Expected<T>): Promise<T[]> {
    const { by = 'alert', refusedBy = by, loader = true } = expected;
    const all = from(requests).pipe(mergeAll(atOnce), toArray());
    const replies = (await (loader ? this.behindLoader(all) : firstValueFrom(all))).map(readReply<T>);
    const texts = { alert: new Set<string>(), toast: new Set<string>() };
    const values: T[] = [];
    for (const reply of replies) {
      if (!reply.answered) {
        texts.toast.add(expected.silence ?? 'The server did not answer. Please try again.');
        continue;
      }
      const said = acceptedText(reply.value, reply.text, expected.accepted);
      if (said === undefined) texts[refusedBy].add(refusalText(reply.text, expected.refused));
      else {
        texts[by].add(said);
        values.push(reply.value);
      }
    }
    await this.show(texts);
    return values;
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

  private async show(texts: Record<'alert' | 'toast', Set<string>>) {
    const [alert, toast] = [texts.alert, texts.toast].map(said => [...said].filter(Boolean).join('\n'));
    if (alert) await this.common.showConfirm(alert);
    if (toast) await this.common.presentToast(toast);
  }
}

/** The text to show for a yes; nothing for a no. */
function acceptedText<T>(value: T, text: string, accepted: Expected<T>['accepted']) {
  if (typeof accepted === 'string') return text === accepted ? text : undefined;
  if (typeof accepted.when === 'function') return accepted.when(value) ? (accepted.say ?? text) : undefined;
  return Object.hasOwn(accepted, text) ? (accepted as Record<string, string>)[text] : undefined;
}

/** Some refusals come without a word, and nobody should take that for a yes. */
const refusalText = (text: string, refused: Expected<unknown>['refused']) =>
  typeof refused === 'string' ? refused : (refused?.[text] ?? (text || 'The server refused this without a reason.'));
