#pragma once

#include "view_base.h"

namespace client {

enum class SoundType;
class AnalService;
class SoundsAndVibrations;

/// A small view that comes over the screens and goes again. Popups of one queue come one after the other. To open one:
///
///   _uiController->EnqueuePopup<LeagueHintPopup>();
///
/// One with arguments has `Initialize(Arguments)`, which is called once, before it is shown:
///
///   _uiController->EnqueuePopup<TrophiesPopup>(cityId);
class PopupBase : public ViewBase {
 public:
  // A popup closes once: only the first of these calls counts.
  void Close() override;
  void CloseSilent() { _completion.Set(true); }
  void CloseAfterDelay(double seconds);
  Task<> CloseAfterDelaySilent(double seconds);

  /// Gives true if it has closed itself, and false if it was cancelled or has ended with its scope.
  Task<bool> Completion() const { return _completion.Wait(); }
  bool IsCompleted() const { return _completion.IsSet(); }

  // For the queue.
  void SetPopupCancellation(const CancellationToken& token);
  virtual void OnActivate();
  virtual void OnRemove();

 protected:
  explicit PopupBase(ScreenLayer layer = ScreenLayer::Popup) : ViewBase(layer, 0.2f) {}

  virtual std::optional<SoundType> OpenSound() const;
  virtual std::optional<SoundType> CloseSound() const;

  Inject<IUIController> _uiController;

 private:
  void Play(std::optional<SoundType> sound);

  Inject<SoundsAndVibrations> _sounds;
  Inject<AnalService> _analService;
  CompletionSource<bool> _completion{this, false};
};

}  // namespace client
