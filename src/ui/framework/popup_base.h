#pragma once

#include "view_base.h"

namespace client {

enum class SoundType;
class AnalService;
class SoundsAndVibrations;

/// A small view that appears temporarily in front of the screens. Popups in the same queue are shown one after the
/// other. To open one:
///
///   _uiController->EnqueuePopup<LeagueHintPopup>();
///
/// If a popup takes arguments, it defines the method `Initialize`, which receives them before the popup is shown:
///
///   _uiController->EnqueuePopup<TrophiesPopup>(cityId);
class PopupBase : public ViewBase {
 public:
  // A popup closes only once, even if several of these methods are called.
  void Close() override;
  void CloseSilent() { _completion.Set(true); }  // without a sound
  void CloseAfterDelay(double seconds);          // plays the closing sound immediately
  Task<> CloseAfterDelaySilent(double seconds);

  /// Completes when the popup closes. Returns false if the popup was cancelled or destroyed with its scope.
  Task<bool> Completion() const { return _completion.Wait(); }
  bool IsCompleted() const { return _completion.IsSet(); }

  // Called by PopupsQueue.
  void SetPopupCancellation(const CancellationToken& token);
  virtual void OnActivate();
  virtual void OnRemove();

 protected:
  explicit PopupBase(ScreenLayer layer = ScreenLayer::Popup) : ViewBase(layer, 0.2f) {}

  virtual std::optional<SoundType> OpenSound() const;
  virtual std::optional<SoundType> CloseSound() const;

  Inject<IUIController> _uiController;

 private:
  void PlaySound(std::optional<SoundType> sound);

  Inject<SoundsAndVibrations> _sounds;
  Inject<AnalService> _analytics;
  CompletionSource<bool> _completion{this, false};
};

}  // namespace client
