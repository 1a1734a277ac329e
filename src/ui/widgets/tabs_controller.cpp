#include "tabs_controller.h"

namespace client {

TabsController::TabsController() {
  const Source& source = Source::Current();
  source.part.element->ForEach("Tab", [&](const Element& element) {
    Tab& tab = _tabs.emplace_back();
    Read(element, "toggle", source.theme, tab.toggle);
    Read(element, "content", source.theme, tab.content);
  });
  for (std::size_t i = 0; i < _tabs.size(); ++i) {
    _tabs[i].toggle->Find<Toggle>()->Changed.Add(this, [this, i](bool isOn) { OnToggle(i, isOn); });
  }
}

void TabsController::OnStart() {
  if (!_selected && !_allowsSwitchOff) {
    SelectTab(0);
  }
}

void TabsController::OnToggle(std::size_t index, bool isOn) {
  if (isOn) {
    SelectTab(index);
  } else {
    _tabs[index].toggle->Find<Toggle>()->SetQuietly(true);
  }
  TabClicked.Raise();
}

void TabsController::SelectTab(std::size_t index) {
  const Node* content = _tabs.at(index).content;
  for (const Tab& tab : _tabs) {
    tab.content->SetActive(tab.content == content);
    tab.toggle->Find<Toggle>()->SetQuietly(&tab == &_tabs[index]);
  }
  _selected = index;
}

void TabsController::DeselectCurrentTab() {
  if (_selected) {
    _tabs[*_selected].toggle->Find<Toggle>()->SetQuietly(false);
    _selected.reset();
  }
}

}  // namespace client
