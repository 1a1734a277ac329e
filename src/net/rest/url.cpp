#include "url.h"

#include "client.h"
#include "engine/core/text.h"

namespace client {

std::string RedactUrl(const std::string& url) {
  std::size_t queryStart = url.find_first_of("?#");
  std::string text = url.substr(0, queryStart);
  bool isValue = false;
  for (std::size_t i = queryStart; i < url.size(); ++i) {
    if (url[i] == '&') {
      isValue = false;
    }
    if (isValue) {
      continue;
    }
    text += url[i];
    if (url[i] == '=') {
      isValue = true;
      text += "…";
    }
  }
  return text;
}

Path& Path::With(std::string_view name, std::string_view value) {
  _text += _separator;
  _text += name;
  _text += '=';
  _text += PercentEncode(value);
  _separator = '&';
  return *this;
}

}  // namespace client
