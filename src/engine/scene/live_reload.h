#pragma once

#include "template.h"

namespace scene {

/// Updates open views when their template files change, which speeds up development. The views keep their state, but
/// show new sizes, positions, text and styles, and added or removed elements.
///
/// Some changes take effect only when a view is reopened. Until then, members of type Setting keep their values, and
/// other members keep referring to the same elements. An element that was removed, or moved into another element, stays
/// alive but hidden. Changed attributes that are not applied immediately, or that nothing reads, are logged.
class LiveReload : public core::Service {
 public:
  void OnStart() override { Start(Watch()); }

 private:
  core::Task<> Watch();

  core::Inject<Stage> _stage;
  core::Inject<Templates> _templates;
};

}  // namespace scene
