/*
 * Maps variant names to templates when it is built, and later creates the chosen design as a child
 * of its own node. At most one design is kept at a time.
 */
#include "ui_experiment.h"

#include "engine/scene/stage.h"
#include "services/configs/configs_keeper.h"

namespace client {

UIExperiment::UIExperiment() {
  const BuildContext& context = BuildContext::Current();
  context.component.element->ForEachChild("Variant", [&](const Element& element) {
    std::string name;
    Read(element, "name", context.theme, name);
    Read(element, "template", context.theme, _variants[name]);
  });
}

const data::FeaturesConfig* UIExperiment::GetConfig() const { return _configsKeeper->FeaturesConfig(); }

Node& UIExperiment::Instantiate(std::string_view variant) {
  // The reference is weak, so a design that was already destroyed elsewhere is skipped.
  if (_currentDesign) {
    _currentDesign->Destroy();
  }
  auto found = _variants.find(variant);
  // A name without a Variant element gets the default template.
  const std::string& templateName = found == _variants.end() ? *_defaultTemplate : found->second;
  Node& instance = MakeNode(*GetScope(), templateName, GetNode());
  _currentDesign = &instance;
  GetStage().LayOut();  // so that the caller can already measure the new design
  return instance;
}

}  // namespace client
