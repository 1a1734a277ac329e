#pragma once

// All that a feature needs to build its screens.

#include "controls.h"
#include "engine/scene/scene.h"
#include "list.h"
#include "pager.h"
#include "scroll.h"
#include "text_field.h"
#include "web_view.h"

namespace ui {

/// Registers the scene, whose templates lie in these folders, and the widgets that may stand in them.
inline void InstallUi(core::Scope& scope, std::vector<std::filesystem::path> folders) {
  InstallScene(scope, std::move(folders));
  scope.Singleton<Keyboard>();
  scope.Get<Templates>().Add<Button, List, Pager, Scroll, Slider, TextField, Toggle, WebView>();
}

}  // namespace ui
