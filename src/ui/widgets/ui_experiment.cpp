#include "ui_experiment.h"

#include "engine/scene/stage.h"
#include "services/configs/configs_keeper.h"

namespace client {

UIExperiment::UIExperiment() {
  const Source& source = Source::Current();
  source.part.element->ForEach("Variant", [&](const Element& element) {
    std::string name;
    Read(element, "name", source.theme, name);
    Read(element, "template", source.theme, _variants[name]);
  });
}

const data::FeaturesConfig* UIExperiment::GetConfig() const { return _configsKeeper->FeaturesConfig(); }

Node& UIExperiment::Instantiate(std::string_view variant) {
  if (_last) {
    _last->Destroy();
  }
  auto found = _variants.find(variant);
  Node& made = MakeNode(*Home(), found == _variants.end() ? *_default : found->second, GetNode());
  _last = &made;
  GetStage().LayOut();
  return made;
}

}  // namespace client
