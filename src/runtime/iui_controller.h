#pragma once

#include <functional>

#include "client.h"
#include "engine/scene/template.h"
#include "known_views.h"

namespace client {

struct OperationResult;

/// The layers of screens and popups. Higher layers are drawn on top of lower ones, and receive the back button first.
enum class ScreenLayer {
  WorldSpace = -1,
  None = 0,
  Lobby = 2000,
  Preloader = 2500,  // above the lobby, so that its fade-out is visible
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

/// The queues in which popups wait. Each queue shows one popup at a time. Popups of different queues can be shown at
/// the same time.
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

struct ScreenOptions {
  bool once = true;  // if a screen of this class is already open, reuses it
  Node* parent = nullptr;
  bool activate = true;
};

struct PopupOptions {
  PopupsQueueType queue = PopupsQueueType::General;
  Node* parent = nullptr;
  CancellationToken cancellation{};
};

/// Identifies a view class, which may be an incomplete type.
struct ViewClass {
  std::string_view name;
  const ViewTemplate* (*findTemplate)(Scope& scope);  // returns null if it is not registered
};

template <class T>
inline constexpr ViewClass ViewClassOf{
    .name = WithoutNamespace(NameOf<T>()),
    .findTemplate = [](Scope& scope) -> const ViewTemplate* { return scope.Find<ViewOf<T>>(); },
};

/// Opens, finds and closes screens and popups. Each dependency injection scope has its own controller, so that views
/// get their services from the scope that opened them. All controllers manage the same open views.
///
/// `T` is the type under which a view was registered (see RegisterView). It may be incomplete. The methods return null
/// if there is no such view. To keep a reference to a view, use a WeakRef.
class IUIController {
 public:
  virtual ~IUIController() = default;

  template <class T>
  T* PushScreen(const ScreenOptions& options = {}) {
    return static_cast<T*>(PushScreen(ViewClassOf<T>, options));
  }

  /// Opens the screen and closes all others.
  template <class T>
  T* ShowExclusive() {
    return static_cast<T*>(ShowExclusive(ViewClassOf<T>));
  }

  /// Closes the most recently opened screen of this class. Returns false if there is none.
  template <class T>
  bool PopScreen() {
    return PopScreen(ViewClassOf<T>);
  }

  /// Returns the screen of this class that was opened first, or null if there is none.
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

  /// Enqueues a popup and calls Initialize(arguments) on it. Here, `T` must be a complete type.
  template <class T, class Arguments>
  T* EnqueuePopup(Arguments arguments, const PopupOptions& options = {}) {
    auto initialize = [&](void* popup) { static_cast<T*>(popup)->Initialize(std::move(arguments)); };
    return static_cast<T*>(EnqueuePopup(ViewClassOf<T>, options, initialize));
  }

  /// Returns the active popup of this class or, if there is none, the first one in the queue.
  template <class T>
  T* GetActiveOrEnqueuedPopup(PopupsQueueType queue = PopupsQueueType::General) {
    return static_cast<T*>(GetActiveOrEnqueuedPopup(ViewClassOf<T>, queue));
  }

  /// Whether the player has just touched the screen, and is probably waiting for a response.
  virtual bool HasRecentInput() const = 0;

  /// Shows the result of an operation in a toast.
  virtual void EnqueueResultPopup(const OperationResult& result) = 0;

  /// Opens a page in the browser. If that fails, copies the URL to the clipboard and tells the player.
  virtual void OpenUrl(const std::string& url) = 0;

 protected:
  using Initializer = std::function<void(void* popup)>;

  virtual void* PushScreen(const ViewClass& view, const ScreenOptions& options) = 0;
  virtual void* ShowExclusive(const ViewClass& view) = 0;
  virtual bool PopScreen(const ViewClass& view) = 0;
  virtual void* GetScreen(const ViewClass& view) = 0;
  virtual void* EnqueuePopup(const ViewClass& view, const PopupOptions& options, const Initializer& initialize) = 0;
  virtual void* GetActiveOrEnqueuedPopup(const ViewClass& view, PopupsQueueType queue) = 0;
};

}  // namespace client
