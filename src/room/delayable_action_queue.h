#pragma once

#include <deque>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Lets the table follow the server at its own pace: each step waits until what the one before has set in motion is
/// over.
///
///   void OnPlayerPassed(std::int64_t playerId) override {
///     ShowPass();
///     _queue->AccumulateDelay(1.5, this, &Seat::CancelShowingPass);
///   }
class DelayableActionQueue {
 public:
  using Condition = std::function<bool()>;

  /// Adds a step, which is held back, with all that follow, while `condition` says no. `token` cuts short what is
  /// waited for after it.
  void Enqueue(std::function<void()> action, Condition condition = nullptr, CancellationToken token = {});

  /// Whether there are steps to come.
  bool Any() const { return !_elements.empty(); }

  /// Does what may be done now, `seconds` after the last time.
  void ExecuteActions(double seconds);

  /// Lets the next step wait longer. Is called by those that a step has set in motion.
  void AccumulateDelay(double seconds) { _delayAccumulator += seconds; }

  /// The same. If that wait is cut short, `finish` ends at once what goes on. It may be called several times.
  template <HasLifetime T, class Handler>
  void AccumulateDelay(double seconds, const T& owner, Handler finish) {
    _last->delayCancelled.Add(owner, std::move(finish));
    AccumulateDelay(seconds);
  }

  /// Adds what has been accumulated since the last step to the wait for the next, not for the one after that.
  void EndAccumulatingDelay();

  /// Cuts short what is waited for after the step that is done now, or was the last.
  CancellationSource GetCurrentActionCancellationTokenSource();

  void ResetDelay() { _delay = _delayAccumulator = 0; }
  void SetDelayEnabled(bool isEnabled);

  /// Holds all steps until `condition` says yes.
  void SetContinuationCondition(Condition condition) { _continuationCondition = std::move(condition); }

  /// At the next time all steps that are there by now are done at once, whatever they would wait for.
  void CancelDelays();

  /// Empties the queue, and ends what goes on. The steps are done first, or left out.
  void Clear(bool finishActions);

 private:
  struct Element {
    std::function<void()> action;
    Condition condition;
    CancellationToken token;
  };

  /// The step that is done now, or was the last.
  struct Last {
    CancellationToken token;
    std::optional<CancellationSource> source;  // of the token, if anybody has asked for it
    Event<> delayCancelled;
  };

  bool IsDelayOver() const;
  void FinishLast();
  void ExecuteNext();

  std::deque<Element> _elements;
  std::shared_ptr<Last> _last = std::make_shared<Last>();
  Condition _continuationCondition;
  double _delay = 0;             // until the next step
  double _delayAccumulator = 0;  // for after it
  bool _isDelayEnabled = true;
  bool _isHurrying = false;  // waits for nothing
};

/// The steps of the room in which the player sits.
class ProcessingGameActionsQueue : public Service, public DelayableActionQueue {
 public:
  void OnTick() override;
  void OnDispose() override { Clear(true); }
};

}  // namespace client
