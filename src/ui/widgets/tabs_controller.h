#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

/// Switches between tabs, and shows the content of the selected one.
///
///   <TabsController id="tabs">
///     <Tab toggle="chats" content="chatsPage"/>
///     <Tab toggle="friends" content="friendsPage"/>
///   </TabsController>
class TabsController : public Component {
 public:
  TabsController();

  void OnStart() override;

  Event<> TabClicked;  // raised even if the tab was already selected

  void SelectTab(std::size_t index);

  /// Deselects the current tab, but still shows its content.
  void DeselectCurrentTab();

  // These methods find the tab whose content contains a component of type `T`. They return null if there is none.
  template <class T>
  T* TryGetTab() const {
    for (const Tab& tab : _tabs) {
      if (T* found = tab.content->Find<T>()) {
        return found;
      }
    }
    return nullptr;
  }

  template <class T>
  T* TryGetSelectedTab() const {
    return _selectedIndex ? _tabs[*_selectedIndex].content->Find<T>() : nullptr;
  }

  template <class T>
  T* TrySelectTab() {
    for (std::size_t i = 0; i < _tabs.size(); ++i) {
      if (T* found = _tabs[i].content->Find<T>()) {
        SelectTab(i);
        return found;
      }
    }
    return nullptr;
  }

 private:
  struct Tab {
    Node* toggle = nullptr;
    Node* content = nullptr;
  };

  void OnToggle(std::size_t index, bool isOn);

  Setting<bool> _allowsSwitchOff{"allowsSwitchOff"};  // if true, no tab is selected initially
  std::vector<Tab> _tabs;
  std::optional<std::size_t> _selectedIndex;
};

}  // namespace client
