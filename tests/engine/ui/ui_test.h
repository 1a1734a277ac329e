/*
 * Extends the scene fixture with a Keyboard and the controls that tests name in markup.
 */
#pragma once

#include "../scene/scene_test.h"
#include "engine/ui/ui.h"

namespace ui {

class UiTest : public SceneTest {
 protected:
  UiTest() {
    scope->Singleton<Keyboard>();
    scope->Get<Templates>().RegisterComponents<Button, List, Pager, ScrollView, Slider, TextField, Toggle, WebView>();
  }
};

}  // namespace ui
