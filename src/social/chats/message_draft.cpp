#include "message_draft.h"

#include "client.h"
#include "engine/core/text.h"

namespace client {

namespace {

std::string TrimStart(const std::string& text) {
  std::string_view trimmed = Trim(text);
  return text.substr(static_cast<std::size_t>(trimmed.data() - text.data()));
}

}  // namespace

void MessageDraft::RemoveSentText(const std::string& sentText) {
  std::string text = TrimStart(Text);
  if (text.starts_with(sentText)) {
    Text = TrimStart(text.substr(sentText.size()));
  }
}

}  // namespace client
