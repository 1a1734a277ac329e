#pragma once

#include "engine/core/scope.h"
#include "engine/draw/canvas.h"
#include "placement.h"
#include "theme.h"

namespace scene {

/// Goes through an attribute word by word. In place of the name of a value come the words of that.
class Words {
 public:
  Words(std::string_view text, const Theme& theme) : _text(text), _theme(theme) {}

  bool IsEnd();
  std::string_view Next();

 private:
  std::string_view _text;
  std::string_view _after;  // what follows the value that `_text` is in
  bool _isInValue = false;
  const Theme& _theme;
};

/// How much room there is inside the edges.
struct Margins {
  float left = 0;
  float top = 0;
  float right = 0;
  float bottom = 0;

  float Before(Axis axis) const { return axis == Width ? left : top; }
  float After(Axis axis) const { return axis == Width ? right : bottom; }
};

// How settings are written. A type of your own gets its Parse beside it.
void Parse(Words& words, float& value);
void Parse(Words& words, int& value);
void Parse(Words& words, bool& value);          // true or false
void Parse(Words& words, draw::Point& value);   // x y, or one number for both
void Parse(Words& words, Margins& value);       // all four; left and right, top and bottom; or left, top, right, bottom
void Parse(Words& words, draw::Colour& value);  // #FFC84A or, with opacity, #FFC84A80
void Parse(Words& words, draw::Fill& value);    // a colour; two, and then the degrees or radial; or the four corners
void Parse(Words& words, draw::Border& value);  // width colour
void Parse(Words& words, draw::Shadow& value);  // x y blur colour
void Parse(Words& words, draw::Amount& value);  // a share, and right, up or clockwise
void Parse(Words& words, Placement& value);     // the anchors: left, right, top, bottom, centre and fill

template <auto Enumerator>
constexpr std::string_view EnumeratorName() {
  std::string_view text = __PRETTY_FUNCTION__;  // ends with: Enumerator = scene::Ease::OutBack]
  text.remove_suffix(1);
  return text.substr(text.find_last_of(": )") + 1);
}

/// An enumerator is written as in the code, but for a small first letter.
template <class T>
  requires std::is_enum_v<T>
void Parse(Words& words, T& value) {
  static constexpr auto Names = []<std::size_t... I>(std::index_sequence<I...>) {
    return std::array{EnumeratorName<static_cast<T>(I)>()...};
  }(std::make_index_sequence<32>());
  std::string_view word = words.Next();
  auto isWord = [word](std::string_view name) {
    return name.substr(1) == word.substr(1) && std::tolower(name[0]) == word[0];
  };
  auto found = std::ranges::find_if(Names, isWord);
  if (word.empty() || found == Names.end()) {
    throw std::invalid_argument("\"" + std::string(word) + "\" is none of " + std::string(core::NameOf<T>()));
  }
  value = static_cast<T>(found - Names.begin());
}

inline void Parse(const std::string& text, std::string& value, const Theme&) { value = text; }

template <class T>
void Parse(const std::string& text, std::vector<T>& value, const Theme& theme);  // with bars between the items

template <class T>
void Parse(const std::string& text, T& value, const Theme& theme) {
  Words words(text, theme);
  Parse(words, value);
  if (!words.IsEnd()) {
    throw std::invalid_argument("\"" + std::string(words.Next()) + "\" is too much");
  }
}

template <class T>
void Parse(const std::string& text, std::vector<T>& value, const Theme& theme) {
  value.clear();
  for (std::size_t begin = 0, end = 0; end != std::string::npos; begin = end + 1) {
    end = text.find('|', begin);
    Parse(text.substr(begin, end - begin), value.emplace_back(), theme);
  }
}

/// Fills `value` if the element has the attribute.
template <class T>
void Read(const Element& element, std::string_view attribute, const Theme& theme, T& value) {
  if (const std::string* text = element.Find(attribute)) {
    try {
      T read = value;
      Parse(*text, read, theme);
      value = std::move(read);
    } catch (const std::exception& problem) {
      element.Report(std::string(attribute) + ": " + problem.what());
    }
  }
}

}  // namespace scene
