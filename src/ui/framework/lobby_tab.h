#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

/// A lobby page, such as the shop. It opens in front of the list of tables.
class LobbyTab : public Component {
 public:
  /// Raised with the new title when the page switches to different content.
  Event<std::string> TitleChanged;

  /// Handles the back button. Returns false if the page doesn't need it, so that the lobby closes the page.
  virtual bool HandleBackButton() { return false; }
};

/// Lets other features open lobby pages. A page is identified by a component `T` in it, which must be a complete type.
class ILobbyTabs {
 public:
  virtual ~ILobbyTabs() = default;

  /// Opens the page that contains a `T`. Returns null if there is no lobby.
  template <class T>
  T* Open() {
    Node* page = OpenPage(&HasComponent<T>);
    return page ? page->Find<T>() : nullptr;
  }

  /// Returns the `T` in the open page. Returns null if no page is open, or if it contains no `T`.
  template <class T>
  T* FindOpen() const {
    Node* page = FindOpenPage();
    return page ? page->Find<T>() : nullptr;
  }

 protected:
  using PagePredicate = bool (*)(const Node& page);

  virtual Node* OpenPage(PagePredicate predicate) = 0;
  virtual Node* FindOpenPage() const = 0;

 private:
  template <class T>
  static bool HasComponent(const Node& page) {
    return page.Find<T>();
  }
};

}  // namespace client
