/*
 * Runs queued steps in order as time passes in ExecuteActions. A step runs once the previous delay
 * is over, the continuation condition is met and its own condition holds; the delay that its
 * animations accumulate then holds back the next one. Catching up bypasses delays and conditions
 * until a marker step ends it.
 */
#include "delayable_action_queue.h"

namespace client {

void DelayableActionQueue::Enqueue(std::function<void()> action, Condition condition, CancellationToken token) {
  _elements.push_back({std::move(action), std::move(condition), std::move(token)});
}

void DelayableActionQueue::ExecuteActions(double elapsedSeconds) {
  // Clamped to exactly 0, which IsDelayOver compares with.
  _delay = std::max(_delay - elapsedSeconds, 0.0);
  while (IsDelayOver() && IsMet(_continuationCondition)) {
    _delay = 0;  // drops the rest of a cancelled delay
    _continuationCondition = nullptr;
    if (IsDelayCancelled()) {
      NotifyDelayCancelled();
    }
    if (_elements.empty() || !IsMet(_elements.front().condition)) {
      return;
    }
    ExecuteNext();
  }
}

bool DelayableActionQueue::IsMet(const Condition& condition) const {
  return _isCatchingUp || !condition || condition();
}

bool DelayableActionQueue::IsDelayOver() const { return _delay == 0 || !_isDelayEnabled || IsDelayCancelled(); }

bool DelayableActionQueue::IsDelayCancelled() const {
  return _isCatchingUp || _currentAction->cancellation.IsCancelled();
}

/// Holds a reference to the current action, because a handler may clear the queue.
void DelayableActionQueue::NotifyDelayCancelled() {
  std::shared_ptr<CurrentAction> currentAction = _currentAction;
  currentAction->delayCancelled.Raise();
}

void DelayableActionQueue::ExecuteNext() {
  Element element = std::move(_elements.front());
  // Removed before it runs, because the action may itself enqueue steps or clear the queue.
  _elements.pop_front();
  _currentAction = std::make_shared<CurrentAction>(CancellationSource{element.token});
  element.action();
  EndAccumulatingDelay();
}

void DelayableActionQueue::EndAccumulatingDelay() {
  // If a step accumulates 1.5 and 0.5 seconds, the next step waits 2 seconds.
  _delay += _delayAccumulator;
  _delayAccumulator = 0;
}

void DelayableActionQueue::SetDelayEnabled(bool isEnabled) {
  _isDelayEnabled = isEnabled;
  if (isEnabled) {
    ResetDelay();
  }
}

void DelayableActionQueue::CancelDelays() {
  _isCatchingUp = true;
  // Marks the end of the catch-up: steps enqueued later wait for delays and conditions again.
  Enqueue([this] {
    _isCatchingUp = false;
    SetDelayEnabled(true);  // drops the delays that the skipped steps have accumulated
  });
}

void DelayableActionQueue::Clear(bool finishActions) {
  if (!finishActions) {
    _elements.clear();
  }
  while (!_elements.empty()) {
    // Ends the animations of the previous step first, because the next one starts without waiting
    // for them.
    NotifyDelayCancelled();
    ExecuteNext();
  }
  NotifyDelayCancelled();
  _currentAction = std::make_shared<CurrentAction>();  // forgets the handlers that were just notified
  _continuationCondition = nullptr;
  _isCatchingUp = false;
  SetDelayEnabled(true);  // also drops the current delay
}

void ProcessingGameActionsQueue::OnTick() { ExecuteActions(Loop::Current().GameTime.Delta()); }

}  // namespace client
