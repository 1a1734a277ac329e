/*
 * Hides parameter values in URLs and appends escaped parameters to paths.
 */
#include "url.h"

#include <algorithm>

#include "client.h"
#include "engine/core/text.h"

namespace client {

std::string RedactUrl(std::string url) {
  // Without either character this is npos, so the next search also finds nothing and the URL is
  // returned unchanged.
  std::size_t parameters = url.find_first_of("?#");  // some sites return a token after a '#'
  std::size_t equalsSign = url.find('=', parameters);
  while (equalsSign != std::string::npos) {
    std::size_t value = equalsSign + 1;
    // The last value has no '&' after it, so it runs to the end: "/a?x=1&y=2" becomes
    // "/a?x=…&y=…".
    std::size_t end = std::min(url.find('&', value), url.size());
    url.replace(value, end - value, "…");
    equalsSign = url.find('=', value);
  }
  return url;
}

Path& Path::With(std::string_view name, std::string_view value) {
  // '?' comes before the first parameter and '&' before later ones, so the initial path must not
  // contain a query yet.
  _text += _separator;
  _text += name;
  _text += '=';
  _text += PercentEncode(value);
  _separator = '&';
  return *this;
}

}  // namespace client
