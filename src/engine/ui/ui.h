#pragma once

// Includes everything that a feature needs to build its screens.

#include "controls.h"
#include "engine/scene/scene.h"
#include "list.h"
#include "pager.h"
#include "scroll_view.h"
#include "text_field.h"
#include "web_view.h"

namespace ui {

/// Registers the scene with the templates in these folders, and the controls that they may contain.
inline void InstallUi(core::Scope& scope, std::vector<std::filesystem::path> folders) {
  InstallScene(scope, std::move(folders));
  scope.Singleton<Keyboard>();
  scope.Get<Templates>().RegisterComponents<Button, List, Pager, ScrollView, Slider, TextField, Toggle, WebView>();
}

}  // namespace ui
