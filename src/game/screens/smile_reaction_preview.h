/*
 * Gives SmileReactionItem a distinct type without adding or changing any behaviour.
 */
#pragma once

#include "players/collections/smile_reaction_item.h"

namespace client {

class SmileReactionPreview : public SmileReactionItem {};

}  // namespace client
