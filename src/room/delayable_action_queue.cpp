#include "delayable_action_queue.h"

namespace client {

void DelayableActionQueue::Enqueue(std::function<void()> action, Condition condition, CancellationToken token) {
  _elements.push_back({std::move(action), std::move(condition), std::move(token)});
}

void DelayableActionQueue::ExecuteActions(double seconds) {
  _delay = std::max(_delay - seconds, 0.0);
  while (IsDelayOver()) {
    _delay = 0;
    if (_continuationCondition) {
      if (!_isHurrying && !_continuationCondition()) {
        return;
      }
      _continuationCondition = nullptr;
      continue;
    }
    if (_isHurrying || _last->token.IsCancelled()) {
      FinishLast();
    }
    if (_elements.empty() || (!_isHurrying && _elements.front().condition && !_elements.front().condition())) {
      return;
    }
    ExecuteNext();
  }
}

bool DelayableActionQueue::IsDelayOver() const {
  return _delay == 0 || !_isDelayEnabled || _isHurrying || _last->token.IsCancelled();
}

/// A step may clear the queue, so that both it and what ends it are held here.
void DelayableActionQueue::FinishLast() {
  std::shared_ptr<Last> last = _last;
  last->delayCancelled.Raise();
}

void DelayableActionQueue::ExecuteNext() {
  Element element = std::move(_elements.front());
  _elements.pop_front();
  _last = std::make_shared<Last>(element.token);
  element.action();
  EndAccumulatingDelay();
}

void DelayableActionQueue::EndAccumulatingDelay() { _delay += std::exchange(_delayAccumulator, 0); }

CancellationSource DelayableActionQueue::GetCurrentActionCancellationTokenSource() {
  if (!_last->source) {
    _last->source = CancellationSource({_last->token});
    _last->token = *_last->source;
  }
  return *_last->source;
}

void DelayableActionQueue::SetDelayEnabled(bool isEnabled) {
  _isDelayEnabled = isEnabled;
  if (isEnabled) {
    ResetDelay();
  }
}

void DelayableActionQueue::CancelDelays() {
  _isHurrying = true;
  Enqueue([this] {
    _isHurrying = false;
    SetDelayEnabled(true);
  });
}

void DelayableActionQueue::Clear(bool finishActions) {
  if (!finishActions) {
    _elements.clear();
  }
  while (!_elements.empty()) {
    FinishLast();
    ExecuteNext();
  }
  FinishLast();
  _last = std::make_shared<Last>();
  _continuationCondition = nullptr;
  _isHurrying = false;
  SetDelayEnabled(true);
}

void ProcessingGameActionsQueue::OnTick() { ExecuteActions(Loop::Current().GameTime.Passed()); }

}  // namespace client
