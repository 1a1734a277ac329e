#pragma once

#include <functional>

#include "client.h"
#include "engine/scene/template.h"
#include "known_views.h"

namespace client {

struct OperationResult;

/// Layers of screens and popups. A higher one is drawn above the lower ones, and gets the back key before them.
enum class ScreenLayer {
  WorldSpace = -1,
  None = 0,
  Lobby = 2000,
  Preloader = 2500,  // above the lobby, so that one sees it fade
  GameScreen = 3000,
  RaiseBetDialog = 3050,
  GameScreenHeader = 3100,
  ProfileDialog = 3250,
  GameScreenPopup = 3500,
  Popup = 6000,
  WaitingScreen = 6500,
  ConnectionLost = 6600,
  Reels = 7000,
  Overlay = 2147483647,
};

/// Each queue shows one popup at a time, beside those of the others.
enum class PopupsQueueType {
  General = 0,
  Reels = 1,
  SocialNotification = 2,
  CurrencyParticles = 3,
  ActionResults = 4,
  Rewards = 5,
  ClientOutdated = 7,
  InGameDialogs = 8,
  AnotherClientConnected = 9,
  LegacyTransferConfirmation = 10,
  KickReason = 11,
  Debug = 12,
  ConnectionLost = 13,
  GameGift = 14,
  Captcha = 15,
};

struct PushOptions {
  bool once = true;  // returns the one that is open, if there is one
  Node* parent = nullptr;
  bool activate = true;
};

struct PopupOptions {
  PopupsQueueType queue = PopupsQueueType::General;
  Node* parent = nullptr;
  CancellationToken cancellation{};
};

/// A class of views, which may be incomplete.
struct ViewClass {
  std::string_view name;
  const ViewTemplate* (*find)(Scope& scope);  // none if it is not registered
};

template <class T>
inline constexpr ViewClass ViewClassOf{
    .name = WithoutNamespace(NameOf<T>()),
    .find = [](Scope& scope) -> const ViewTemplate* { return scope.Find<ViewOf<T>>(); },
};

/// Opens, finds and closes screens and popups. Each scope has its own, so that what it opens gets the services of that
/// scope; the screens and the popups themselves are the same for all.
///
/// T may be incomplete. It is a type by which a view is registered, see RegisterView. Where there is none the answer is
/// null. References are for use at once: who keeps one takes a Ref.
class IUIController {
 public:
  virtual ~IUIController() = default;

  template <class T>
  T* PushScreen(const PushOptions& options = {}) {
    return static_cast<T*>(PushScreen(ViewClassOf<T>, options));
  }

  /// Opens it and closes all other screens.
  template <class T>
  T* ShowExclusive() {
    return static_cast<T*>(ShowExclusive(ViewClassOf<T>));
  }

  /// Closes the one of this class that was opened last. Tells whether there was any.
  template <class T>
  bool PopScreen() {
    return PopScreen(ViewClassOf<T>);
  }

  /// Gives the one of this class that was opened first.
  template <class T>
  T* GetScreen() {
    return static_cast<T*>(GetScreen(ViewClassOf<T>));
  }

  template <class T>
  bool IsScreenOpen() {
    return GetScreen(ViewClassOf<T>);
  }

  virtual void RemoveFromStack(ScreenBase& screen) = 0;

  virtual void CreateGameTable() = 0;
  virtual void DeleteGameTable() = 0;

  template <class T>
  T* EnqueuePopup(const PopupOptions& options = {}) {
    return static_cast<T*>(EnqueuePopup(ViewClassOf<T>, options, nullptr));
  }

  /// For a popup with `Initialize(Arguments)`, which has to be complete here.
  template <class T, class Arguments>
  T* EnqueuePopup(Arguments arguments, const PopupOptions& options = {}) {
    auto initialize = [&](void* popup) { static_cast<T*>(popup)->Initialize(std::move(arguments)); };
    return static_cast<T*>(EnqueuePopup(ViewClassOf<T>, options, initialize));
  }

  /// Gives the popup of this class that is shown or, if there is none, the first that waits.
  template <class T>
  T* GetActiveOrEnqueuedPopup(PopupsQueueType queue = PopupsQueueType::General) {
    return static_cast<T*>(GetActiveOrEnqueuedPopup(ViewClassOf<T>, queue));
  }

  /// Whether the player has touched something just now, so that what begins here is his doing.
  virtual bool IsPlayerActing() const = 0;

  /// Says how something has ended, in a toast.
  virtual void EnqueueResultPopup(const OperationResult& result) = 0;

  /// Opens a page in the browser. Where there is none, the player gets the address, to open it elsewhere.
  virtual void OpenPage(const std::string& url) = 0;

 protected:
  using Initializer = std::function<void(void* popup)>;

  virtual void* PushScreen(const ViewClass& view, const PushOptions& options) = 0;
  virtual void* ShowExclusive(const ViewClass& view) = 0;
  virtual bool PopScreen(const ViewClass& view) = 0;
  virtual void* GetScreen(const ViewClass& view) = 0;
  virtual void* EnqueuePopup(const ViewClass& view, const PopupOptions& options, const Initializer& initialize) = 0;
  virtual void* GetActiveOrEnqueuedPopup(const ViewClass& view, PopupsQueueType queue) = 0;
};

}  // namespace client
