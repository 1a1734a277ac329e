/*
 * Builds pairs of toggle and content from the Tab elements and switches between them. Taps arrive
 * through OnToggle, while other code can call SelectTab directly. Both set toggles without
 * notifying, so a selection does not run OnToggle again.
 */
#include "tabs_controller.h"

namespace client {

TabsController::TabsController() {
  const BuildContext& context = BuildContext::Current();
  context.component.element->ForEachChild("Tab", [&](const Element& element) {
    Tab& tab = _tabs.emplace_back();
    Read(element, "toggle", context.theme, tab.toggle);
    Read(element, "content", context.theme, tab.content);
    tab.content->SetActive(false);  // so that only selected tabs load their data
  });
  for (std::size_t i = 0; i < _tabs.size(); ++i) {
    _tabs[i].toggle->Find<Toggle>()->Changed.Add(this, [this, i](bool isOn) { OnToggle(i, isOn); });
  }
}

void TabsController::OnStart() {
  // Keeps a tab that was selected before the start.
  if (!_selectedIndex && !_allowsSwitchOff) {
    SelectTab(0);
  }
}

void TabsController::OnToggle(std::size_t index, bool isOn) {
  if (isOn) {
    SelectTab(index);
  } else {
    _tabs[index].toggle->Find<Toggle>()->SetWithoutNotifying(true);  // a tap on the selected tab doesn't deselect it
  }
  TabClicked.Raise();
}

void TabsController::SelectTab(std::size_t index) {
  // Throws for an index outside the list, before anything has changed.
  const Tab& selectedTab = _tabs.at(index);
  for (const Tab& tab : _tabs) {
    // Compares nodes instead of indexes, so that content shared by several tabs stays active when
    // any of them is selected.
    tab.content->SetActive(tab.content == selectedTab.content);
    tab.toggle->Find<Toggle>()->SetWithoutNotifying(tab.toggle == selectedTab.toggle);
  }
  _selectedIndex = index;
}

void TabsController::DeselectCurrentTab() {
  if (_selectedIndex) {
    _tabs[*_selectedIndex].toggle->Find<Toggle>()->SetWithoutNotifying(false);
    _selectedIndex.reset();
  }
}

}  // namespace client
