#pragma once

#include "template.h"

namespace scene {

/// Lets the views that are open follow their files, for those who work on them. They keep what they show and do, and
/// take over what has changed: sizes, places, texts and looks, and elements that are new or gone.
///
/// What a class has read into a Setting stays as it is until the view is opened anew. So does what its members refer
/// to: an element that has gone, or now stands in another one, is kept for them, but hidden. An attribute that waits
/// for this, or that nothing knows, is told in the log.
class LiveReload : public core::Service {
 public:
  void OnStart() override { Start(Watch()); }

 private:
  core::Task<> Watch();

  core::Inject<Stage> _stage;
  core::Inject<Templates> _templates;
};

}  // namespace scene
