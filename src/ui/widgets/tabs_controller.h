#pragma once

#include <functional>

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

/// Shows the content of the one toggle that is on.
///
///   <TabsController id="tabs">
///     <Tab toggle="chats" content="chatsPage"/>
///     <Tab toggle="friends" content="friendsPage"/>
///   </TabsController>
class TabsController : public Component {
 public:
  TabsController();

  void OnStart() override;

  Event<> TabClicked;  // also when it was selected before

  void SelectTab(std::size_t index);

  /// No tab is selected then, and what the last one shows stays open.
  void DeselectCurrentTab();

  /// By what stands in their content. None if there is no such tab.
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
    return _selected ? _tabs[*_selected].content->Find<T>() : nullptr;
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

  Setting<bool> _allowsSwitchOff{"allowsSwitchOff"};  // then none is selected at first
  std::vector<Tab> _tabs;
  std::optional<std::size_t> _selected;
};

}  // namespace client
