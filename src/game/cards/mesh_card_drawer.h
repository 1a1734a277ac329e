#pragma once

#include "card_faces.h"
#include "client.h"
#include "engine/scene/motion.h"

namespace client {

class LocalizationService;
class QuarnPresetsService;

/// The face of a card.
class MeshCardDrawer : public Component {
 public:
  void SetValue(data::Card card);

  /// Lets the card stand back behind others.
  void SetDimVisible(bool isDimmed);

  void Draw(draw::Canvas& canvas) override;

 private:
  Inject<LocalizationService> _localization;
  Inject<QuarnPresetsService> _presets;
  Child<Node> _dim{"dim"};
  std::vector<CardFaces::Part> _parts;
  Motion _dimming;
  bool _isDimmed = false;
};

}  // namespace client
