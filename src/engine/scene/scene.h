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

/// Registers the stage and the templates, which lie in these folders.
inline void InstallScene(core::Scope& scope, std::vector<std::filesystem::path> folders) {
  scope.Singleton<draw::Fonts>();
  scope.Singleton<Stage>();
  scope.Singleton<Templates>(std::move(folders));
}

}  // namespace scene
