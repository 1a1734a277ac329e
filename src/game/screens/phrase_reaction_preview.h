/*
 * An empty subclass that shows phrases just as PhraseReactionItem does.
 */
#pragma once

#include "players/collections/phrase_reaction_item.h"

namespace client {

class PhraseReactionPreview : public PhraseReactionItem {};

}  // namespace client
