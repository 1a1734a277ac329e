/*
 * Builds the tabs from the "Tab" elements of the template and keeps the window in step with their
 * toggles. The toggles hold the state: opening or closing a page only sets a toggle, and its
 * Changed event leads to OnToggle, which shows or hides the page and, for the first or last tab,
 * the window. The open page is therefore found by looking for a toggle that is on.
 */
#include "lobby_tabs_panel.h"

#include "runtime/app_runtime_config.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

LobbyTabsPanel::LobbyTabsPanel() {
  const BuildContext& context = BuildContext::Current();
  context.component.element->ForEachChild("Tab", [&](const Element& element) {
    Tab& tab = _tabs.emplace_back();
    Node* toggleNode = nullptr;
    Read(element, "toggle", context.theme, toggleNode);
    Read(element, "page", context.theme, tab.page);
    Read(element, "title", context.theme, tab.title);
    tab.toggle = toggleNode->Find<Toggle>();
    bool isForCards = false;
    Read(element, "isForCards", context.theme, isForCards);
    toggleNode->SetActive(!isForCards || _config->Environment().Game == Game::Quarn);
    tab.page->SetActive(false);
  });
  // The handlers keep references to elements of _tabs, so this loop has to wait until the vector
  // has stopped growing. A later emplace_back could move the elements and leave the references
  // dangling.
  for (const Tab& tab : _tabs) {
    _switcher->Add(*tab.toggle);
    tab.toggle->Changed.Add(this, [this, &tab](bool isOn) { OnToggle(tab, isOn); });
    if (auto* page = tab.page->Find<LobbyTab>()) {
      // This replaces the fixed title from the template until OnToggle sets a title again.
      page->TitleChanged.Add(this, [this](const std::string& title) { _title->SetText(title); });
    }
  }
  for (const char* buttonName : {"close", "background"}) {
    Child<Button>(buttonName)->Clicked.Add(this, &LobbyTabsPanel::CloseAll);
  }
  _window->SetActive(false);
  SetActive(!_tabs.empty());
}

Node* LobbyTabsPanel::FindOpenPage() const {
  auto openTab = std::ranges::find_if(_tabs, [](const Tab& tab) { return tab.toggle->IsOn(); });
  return openTab == _tabs.end() ? nullptr : openTab->page;
}

Node* LobbyTabsPanel::OpenPage(const std::function<bool(const Node& page)>& predicate) {
  auto found = std::ranges::find_if(_tabs, [&](const Tab& tab) { return predicate(*tab.page); });
  if (found == _tabs.end()) {
    return nullptr;
  }
  Open(*found, /*notify=*/true);
  return found->page;
}

void LobbyTabsPanel::HandleBackButton() {
  if (Node* page = FindOpenPage(); page && !page->Find<LobbyTab>()->HandleBackButton()) {
    CloseAll();
  }
}

void LobbyTabsPanel::Open(const Tab& tab, bool notify) {
  // With the window already active, OnToggle takes its other branch, which plays the button sound
  // and raises no event.
  if (!notify && !_window->IsActive()) {  // OnToggle raises TabsWindowShowing only if the window is still closed
    ShowWindow();
  }
  tab.toggle->Set(true);
}

void LobbyTabsPanel::OnToggle(const Tab& tab, bool isOn) {
  tab.page->SetActive(isOn);
  if (isOn) {
    _title->SetText(tab.title);
    if (_window->IsActive()) {
      _sounds->Play(SoundType::GeneralButton);
    } else {
      // Raised before the window becomes active, so listeners still find it closed.
      TabsWindowShowing.Raise();
      ShowWindow();
    }
  } else if (!IsAnyTabOpen()) {  // when the player switches tabs, the new toggle is already on
    _sounds->Play(SoundType::LobbyTabWindowDisappear);
    _window->SetActive(false);
    TabsWindowClosed.Raise();
  }
}

void LobbyTabsPanel::ShowWindow() {
  _sounds->Play(SoundType::LobbyTabWindowAppear);
  _window->SetActive(true);
}

void LobbyTabsPanel::CloseAll() {
  // Once the last toggle goes off, OnToggle finds no open tab, hides the window and raises
  // TabsWindowClosed. Nothing else has to be done here.
  for (const Tab& tab : _tabs) {
    tab.toggle->Set(false);
  }
}

}  // namespace client
