#pragma once

#include <string>

#include "engine/core/random.h"

namespace service {

/// What somebody may say to a text, briefly and in its language. Of languages that nobody here speaks it is a smile.
std::string AnswerTo(const std::string& text, core::Random& random);

/// What one says where everybody listens. `name` is who says it: people speak as they are called.
std::string SaySomething(const std::string& name, core::Random& random);

}  // namespace service
