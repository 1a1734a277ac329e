#pragma once

#include "template.h"

namespace scene {

/// Updates open views when their template files change, as a help during development. Views keep their state, but adopt
/// new sizes, positions, text and styles, and elements that were added or removed.
///
/// Some changes take effect only when a view is reopened. Until then, a Setting keeps its value, and members keep
/// referring to the same elements: those that were removed, or moved into another element, stay alive but hidden.
/// Changed attributes that are not applied immediately, or that nothing reads, are logged.
class LiveReload : public core::Service {
 public:
  void OnStart() override { Start(Watch()); }

 private:
  core::Task<> Watch();

  core::Inject<Stage> _stage;
  core::Inject<Templates> _templates;
};

}  // namespace scene
