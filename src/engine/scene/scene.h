#pragma once

// Includes everything that a feature needs from the scene.

#include "animator.h"
#include "graphics.h"
#include "layout.h"
#include "lottie_picture.h"
#include "motion.h"
#include "particles.h"
#include "piece.h"
#include "space.h"
#include "stage.h"
#include "template.h"

namespace scene {

/// Registers the stage and the templates in these folders.
inline void InstallScene(core::Scope& scope, std::vector<std::filesystem::path> folders) {
  scope.Singleton<draw::Fonts>();
  scope.Singleton<Stage>();
  scope.Singleton<Templates>(std::move(folders));
}

}  // namespace scene
