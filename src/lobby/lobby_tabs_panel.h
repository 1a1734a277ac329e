#pragma once

#include "client.h"
#include "ui/framework/lobby_tab.h"
#include "ui/widgets/localized_text.h"
#include "ui/widgets/toggle_groups.h"

namespace client {

class AppRuntimeConfig;
class SoundsAndVibrations;

/// The toggles at the lower edge of the lobby, and the window with the page of the one that is on.
///
///   <LobbyTabsPanel id="tabs">
///     <Tab toggle="shopToggle" page="shop" title="ui.shop.title"/>     isForCards="true": not in Domino
///   </LobbyTabsPanel>
class LobbyTabsPanel : public Component {
 public:
  LobbyTabsPanel();

  Event<> TabsWindowShowing;  // a toggle has been turned on and opens the window
  Event<> TabsWindowClosed;

  /// T has to be the page of a tab, open or not.
  template <class T>
  T& GetTab() const {
    return *FindTab<T>().page->template Find<T>();
  }

  template <class T>
  bool IsTabOpen() const {
    return FindTab<T>().toggle->IsOn();
  }

  /// Without `notify` nobody is told that the window opens.
  template <class T>
  T& OpenTab(bool notify) {
    Open(FindTab<T>(), notify);
    return GetTab<T>();
  }

  bool IsAnyTabOpen() const { return FindOpenPage(); }
  Node* FindOpenPage() const;

  /// The first page that fits, and tells of it. None if there is none.
  Node* OpenPage(const std::function<bool(const Node& page)>& fits);

  /// Asks the page that is open, and else closes it.
  void HandleBackButton();

 private:
  struct Tab {
    Toggle* toggle = nullptr;
    Node* page = nullptr;
    std::string title;  // its key
  };

  template <class T>
  const Tab& FindTab() const {
    auto found = std::ranges::find_if(_tabs, [](const Tab& tab) { return tab.page->template Find<T>(); });
    if (found == _tabs.end()) {
      throw std::logic_error("The lobby has no " + std::string(NameOf<T>()));
    }
    return *found;
  }

  void Open(const Tab& tab, bool notify);
  void OnToggle(const Tab& tab, bool isOn);
  void ShowWindow();
  void CloseAll();

  Inject<AppRuntimeConfig> _config;
  Inject<SoundsAndVibrations> _sounds;
  Child<ToggleSwitcher> _switcher{"switcher"};
  Child<Node> _window{"window"};
  Child<LocalizedText> _title{"title"};
  std::vector<Tab> _tabs;
};

}  // namespace client
