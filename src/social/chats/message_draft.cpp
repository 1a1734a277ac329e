#include "message_draft.h"

#include "client.h"
#include "engine/core/text.h"

namespace client {

namespace {

std::string WithoutBlanksBefore(const std::string& text) {
  std::string_view words = Trimmed(text);
  return text.substr(static_cast<std::size_t>(words.data() - text.data()));
}

}  // namespace

void MessageDraft::TakeOut(const std::string& sent) {
  std::string text = WithoutBlanksBefore(Text);
  if (text.starts_with(sent)) {
    Text = WithoutBlanksBefore(text.substr(sent.size()));
  }
}

}  // namespace client
