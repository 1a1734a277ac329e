/*
 * Removes a sent message from the front of a draft, and leaves drafts that begin differently
 * untouched.
 */
#include "message_draft.h"

namespace client {

namespace {

std::string TrimStart(const std::string& text) {
  std::size_t begin = text.find_first_not_of(" \t\r\n\v\f");
  return begin == std::string::npos ? "" : text.substr(begin);
}

}  // namespace

void MessageDraft::RemoveSentText(const std::string& sentText) {
  std::string text = TrimStart(Text);  // because the sent text was trimmed
  // After "hi" is sent, "  hi there" becomes "there", while "oh hi" stays as it is.
  if (text.starts_with(sentText)) {
    Text = TrimStart(text.substr(sentText.size()));
  }
}

}  // namespace client
