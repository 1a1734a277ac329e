#pragma once

#include "client.h"
#include "engine/scene/template.h"

namespace data {
struct TrophyPreset;
}  // namespace data

namespace client {

class PresetsService;

/// The light behind a trophy.
draw::Fill GlowOf(const data::TrophyPreset& preset, const PresetsService& presets);

/// Holds what moves around a trophy: a template made for a square of 512 units, which is drawn as large as there is
/// room.
class TrophyEffect : public Component {
 public:
  /// A path, or an empty text for none.
  void Show(const std::string& path);

  void OnLayout() override;

 private:
  static constexpr float Side = 512;

  Ref<Node> _effect;
  std::string _path;
};

}  // namespace client
