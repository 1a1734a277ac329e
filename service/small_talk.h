#pragma once

#include <string>

#include "engine/core/random.h"

namespace service {

/// What somebody may say to a text, briefly and in its language. Of languages that nobody here speaks it is a smile.
/// With the next number it is something else.
std::string AnswerTo(const std::string& text, std::size_t number);

/// What one says where everybody listens. `name` is who says it: people speak as they are called.
std::string SaySomething(const std::string& name, core::Random& random);

}  // namespace service
