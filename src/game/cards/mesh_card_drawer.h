/*
 * Keeps the composed parts of a card face between draws, and fades a dim overlay in or out on
 * request.
 */
#pragma once

#include "card_faces.h"
#include "client.h"
#include "engine/scene/motion.h"

namespace client {

class LocalizationService;
class QuarnPresetsService;

/// Draws the face of a card.
class MeshCardDrawer : public Component {
 public:
  void SetValue(data::Card card);

  void SetDimVisible(bool isDimmed);

  void Draw(draw::Canvas& canvas) override;

 private:
  Inject<LocalizationService> _localization;
  Inject<QuarnPresetsService> _presets;
  Child<Node> _dimOverlay{"dim"};
  // Empty until the first SetValue, so Draw paints no pictures before that.
  std::vector<CardFaces::Part> _parts;
  Motion _dimMotion;
  // The state the fade is heading for, not its progress.
  bool _isDimmed = false;
};

}  // namespace client
