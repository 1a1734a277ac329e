#pragma once

#include "client.h"
#include "ui/framework/lobby_tab.h"
#include "ui/widgets/localized_text.h"
#include "ui/widgets/toggle_groups.h"

namespace client {

class AppRuntimeConfig;
class SoundsAndVibrations;

/// The tab bar at the bottom of the lobby, and the window that shows the page of the selected tab. Tabs with
/// isForCards="true" are hidden in Domino.
///
///   <LobbyTabsPanel id="tabs">
///     <Tab toggle="shopToggle" page="shop" title="ui.shop.title"/>
///   </LobbyTabsPanel>
class LobbyTabsPanel : public Component {
 public:
  LobbyTabsPanel();

  Event<> TabsWindowShowing;  // raised when a toggle opens the window
  Event<> TabsWindowClosed;

  /// Returns the page of type `T`. Throws std::logic_error if no tab has such a page.
  template <class T>
  T& GetTab() const {
    return *FindTab<T>().page->template Find<T>();
  }

  template <class T>
  bool IsTabOpen() const {
    return FindTab<T>().toggle->IsOn();
  }

  /// Opens the tab with the page of type `T`. If `notify` is false, doesn't raise TabsWindowShowing.
  template <class T>
  T& OpenTab(bool notify) {
    Open(FindTab<T>(), notify);
    return GetTab<T>();
  }

  bool IsAnyTabOpen() const { return FindOpenPage(); }
  Node* FindOpenPage() const;

  /// Opens and returns the first page that matches. Returns null if there is none.
  Node* OpenPage(const std::function<bool(const Node& page)>& predicate);

  /// Passes the back button to the open page. If the page doesn't handle it, closes the page.
  void HandleBackButton();

 private:
  struct Tab {
    Toggle* toggle = nullptr;
    Node* page = nullptr;
    std::string title;  // localization key
  };

  template <class T>
  const Tab& FindTab() const {
    auto found = std::ranges::find_if(_tabs, [](const Tab& tab) { return tab.page->template Find<T>(); });
    if (found == _tabs.end()) {
      throw std::logic_error("The lobby has no tab with " + std::string(NameOf<T>()));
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
