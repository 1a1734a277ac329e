#pragma once

#include <deque>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Queues the steps that bring the table up to date with the server. Each step waits until the animations of the
/// previous one have finished.
///
///   void OnPlayerPassed(std::int64_t playerId) override {
///     ShowPass();
///     _queue->AccumulateDelay(1.5, this, /*skip=*/&Seat::CancelShowingPass);
///   }
class DelayableActionQueue {
 public:
  using Condition = std::function<bool()>;

  /// Adds a step. This step and all later ones wait until `condition` returns true. Cancelling `token` cuts short the
  /// delay after the step.
  void Enqueue(std::function<void()> action, Condition condition = nullptr, CancellationToken token = {});

  /// Returns true if any steps are waiting.
  bool Any() const { return !_elements.empty(); }

  /// Runs the steps that are due. `elapsedSeconds` is the time since the last call.
  void ExecuteActions(double elapsedSeconds);

  /// Extends the delay before the next step. Called by the animations that the current step starts.
  void AccumulateDelay(double seconds) { _delayAccumulator += seconds; }

  /// Extends the delay before the next step. If the delay is cut short, calls `skip`, so that the animation can end
  /// immediately. `skip` may be called more than once.
  template <HasLifetime T, class Handler>
  void AccumulateDelay(double seconds, const T& owner, Handler skip) {
    _currentAction->delayCancelled.Add(owner, std::move(skip));
    AccumulateDelay(seconds);
  }

  /// Makes the next step wait for the accumulated delay. Only needed if the delay was accumulated while no step was
  /// running.
  void EndAccumulatingDelay();

  /// Returns a source whose cancellation cuts short the delay before the next step.
  CancellationSource GetCurrentActionCancellationTokenSource() const { return _currentAction->cancellation; }

  void ResetDelay() { _delay = _delayAccumulator = 0; }

  /// While delays are disabled, steps do not wait for animations. Enabling them drops the current delay.
  void SetDelayEnabled(bool isEnabled);

  /// Holds back all steps until `condition` returns true.
  void SetContinuationCondition(Condition condition) { _continuationCondition = std::move(condition); }

  /// Makes the next call to ExecuteActions run every step queued so far immediately, ignoring delays and conditions.
  void CancelDelays();

  /// Empties the queue and finishes all running animations. If `finishActions` is true, runs the remaining steps first.
  void Clear(bool finishActions);

 private:
  struct Element {
    std::function<void()> action;
    Condition condition;
    CancellationToken token;
  };

  /// The running step or, if there is none, the previous one.
  struct CurrentAction {
    CancellationSource cancellation;  // cuts short the delay after the step
    Event<> delayCancelled;
  };

  bool IsDelayOver() const;
  bool IsDelayCancelled() const;
  bool IsMet(const Condition& condition) const;
  void NotifyDelayCancelled();
  void ExecuteNext();

  std::deque<Element> _elements;
  std::shared_ptr<CurrentAction> _currentAction = std::make_shared<CurrentAction>();
  Condition _continuationCondition;
  double _delay = 0;             // until the next step
  double _delayAccumulator = 0;  // added to `_delay` after the current step
  bool _isDelayEnabled = true;
  bool _isCatchingUp = false;  // ignores delays and conditions
};

/// The queue of the current room. Advances every frame.
class ProcessingGameActionsQueue : public Service, public DelayableActionQueue {
 public:
  void OnTick() override;
  void OnDispose() override { Clear(/*finishActions=*/true); }
};

}  // namespace client
