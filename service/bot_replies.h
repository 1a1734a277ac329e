#pragma once

#include <string>

#include "engine/core/random.h"

namespace service {

/// Returns a bot's short reply in the language of `text`, or an emoji if bots don't speak that language. Consecutive
/// values of `replyIndex` give different replies.
std::string PickReply(const std::string& text, std::size_t replyIndex);

/// Returns a random message for a bot to post in the global chat, in a language that fits the bot's name.
std::string PickRemark(const std::string& botName, core::Random& random);

}  // namespace service
