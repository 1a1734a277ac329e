#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

/// A page that the lobby opens over its tables.
class LobbyTab : public Component {
 public:
  /// It shows something else, and wants this title over it.
  Event<std::string> TitleChanged;

  /// Tells whether the page has used the key itself.
  virtual bool HandleBackButton() { return false; }
};

/// The pages of the lobby, for those who lead there from elsewhere. T has to be complete.
class ILobbyTabs {
 public:
  virtual ~ILobbyTabs() = default;

  /// Opens the page that is a T. None while there is no lobby.
  template <class T>
  T* Open() {
    Node* page = OpenPage(&Is<T>);
    return page ? page->Find<T>() : nullptr;
  }

  /// The page that is open, if it is a T.
  template <class T>
  T* FindOpen() const {
    Node* page = FindOpenPage();
    return page ? page->Find<T>() : nullptr;
  }

 protected:
  using Choice = bool (*)(const Node& page);

  virtual Node* OpenPage(Choice choice) = 0;
  virtual Node* FindOpenPage() const = 0;

 private:
  template <class T>
  static bool Is(const Node& page) {
    return page.Find<T>();
  }
};

}  // namespace client
