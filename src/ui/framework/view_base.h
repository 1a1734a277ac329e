#pragma once

#include "client.h"
#include "engine/scene/template.h"
#include "runtime/iui_controller.h"

namespace client {

void Parse(Words& words, ScreenLayer& layer);  // as in the code

enum class HandleBackButtonResult { Block, PassThrough };

/// What screens and popups have in common: they lie in a layer, and take the back key.
class ViewBase : public Component {
 public:
  ScreenLayer Layer() const { return _layer; }

  /// Whether the views below are to get the key, too.
  virtual HandleBackButtonResult HandleBackButton() { return HandleBackButtonResult::Block; }

 protected:
  explicit ViewBase(ScreenLayer layer) : _layer("layer", layer) {}

 private:
  Setting<ScreenLayer> _layer;
};

}  // namespace client
