#include "url.h"

namespace client {

std::string Encode(std::string_view text) {
  constexpr std::string_view Plain = "-._~";
  constexpr const char* Digits = "0123456789ABCDEF";
  std::string encoded;
  for (unsigned char c : text) {
    bool isPlain = (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
                   Plain.find(static_cast<char>(c)) != std::string_view::npos;
    if (isPlain) {
      encoded += static_cast<char>(c);
    } else {
      encoded += {'%', Digits[c / 16], Digits[c % 16]};
    }
  }
  return encoded;
}

std::string ForLog(const std::string& url) {
  std::size_t query = url.find('?');
  std::string text = url.substr(0, query);
  bool isValue = false;
  for (std::size_t i = query; i < url.size(); ++i) {
    isValue &= url[i] != '&';
    if (!isValue) {
      text += url[i];
    }
    if (url[i] == '=' && !isValue) {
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
  _text += Encode(value);
  _separator = '&';
  return *this;
}

}  // namespace client
