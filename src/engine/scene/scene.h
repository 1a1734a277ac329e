#pragma once

// All that a feature needs.

#include "animator.h"
#include "film.h"
#include "graphics.h"
#include "layout.h"
#include "motion.h"
#include "particles.h"
#include "piece.h"
#include "space.h"
#include "stage.h"
#include "template.h"

namespace scene {

/// Registers the stage and the templates, which lie in `folder`.
inline void InstallScene(core::Scope& scope, const std::filesystem::path& folder) {
  scope.Singleton<draw::Fonts>();
  scope.Singleton<Stage>();
  scope.Singleton<Templates>(folder);
}

}  // namespace scene
