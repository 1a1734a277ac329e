#pragma once

#include "client.h"
#include "engine/scene/template.h"

namespace client {

/// The lobby, for those who lead to one of its pages and can't know it, as it stands below them in the house:
///
///   if (auto* lobby = _uiController->GetScreen<ILobby>()) {
///     lobby->OpenTab<LeagueTab>();
///   }
class ILobby {
 public:
  virtual ~ILobby() = default;

  // T is the class of a page, and may be incomplete. None if the lobby has no such page.
  template <class T>
  T* FindTab() {
    return static_cast<T*>(FindTab(NameOfTab<T>));
  }
  template <class T>
  T* OpenTab() {
    return static_cast<T*>(OpenTab(NameOfTab<T>));
  }

 protected:
  virtual void* FindTab(std::string_view name) = 0;
  virtual void* OpenTab(std::string_view name) = 0;

 private:
  template <class T>
  static constexpr std::string_view NameOfTab = WithoutNamespace(NameOf<T>());
};

}  // namespace client
