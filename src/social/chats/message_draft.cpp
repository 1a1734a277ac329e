#include "message_draft.h"

namespace client {

namespace {

constexpr std::string_view Blanks = " \t\r\n";

std::string WithoutBlanksBefore(const std::string& text) {
  return text.substr(std::min(text.find_first_not_of(Blanks), text.size()));
}

}  // namespace

std::string Trimmed(const std::string& text) {
  std::string rest = WithoutBlanksBefore(text);
  return rest.substr(0, rest.find_last_not_of(Blanks) + 1);
}

void MessageDraft::TakeOut(const std::string& sent) {
  std::string text = WithoutBlanksBefore(Text);
  if (text.starts_with(sent)) {
    Text = WithoutBlanksBefore(text.substr(sent.size()));
  }
}

}  // namespace client
