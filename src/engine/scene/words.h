#pragma once

#include "engine/core/scope.h"
#include "engine/draw/canvas.h"
#include "placement.h"
#include "theme.h"

namespace scene {

/// Splits an attribute into words. Replaces the names of theme values with the values.
class Words {
 public:
  Words(std::string_view text, const Theme& theme) : _text(text), _theme(theme) {}

  /// Skips whitespace, and returns true if nothing else is left.
  bool IsAtEnd();
  std::string_view Next();

  /// Returns all remaining words, separated by spaces.
  std::string TakeAll();

 private:
  void SkipToNextWord();
  void SkipWhitespace();

  std::string_view _text;                 // what is left of the attribute, or of a theme value in it
  std::string_view _textAfterThemeValue;  // the rest of the attribute while `_text` is a theme value
  bool _isInThemeValue = false;
  const Theme& _theme;
};

/// Distances from the edges of a rectangle.
struct Margins {
  float left = 0;
  float top = 0;
  float right = 0;
  float bottom = 0;

  float Leading(Axis axis) const { return axis == Width ? left : top; }
  float Trailing(Axis axis) const { return axis == Width ? right : bottom; }
};

// Parsers for attributes. To support another type, declare a Parse function next to it.
void Parse(Words& words, float& value);
void Parse(Words& words, int& value);
void Parse(Words& words, bool& value);              // true or false
void Parse(Words& words, draw::Point& value);       // x y, or one number for both
void Parse(Words& words, Margins& value);           // all; horizontal and vertical; or left, top, right, bottom
void Parse(Words& words, draw::Colour& value);      // #FFC84A or, with opacity, #FFC84A80
void Parse(Words& words, draw::Fill& value);        // a colour; two, optionally with degrees or radial; or four corners
void Parse(Words& words, draw::Border& value);      // width colour
void Parse(Words& words, draw::Shadow& value);      // x y blur colour
void Parse(Words& words, draw::FillAmount& value);  // a fraction, optionally with right, up or clockwise
void Parse(Words& words, Placement& value);         // the anchors: left, right, top, bottom, centre and fill

template <auto Enumerator>
constexpr std::string_view EnumeratorName() {
  // Ends with "scene::Ease::OutBack]" or, if the enum has no such enumerator, with "(scene::Ease)31]". The result is
  // then "Ease)31", which matches no word.
  std::string_view text = __PRETTY_FUNCTION__;
  text.remove_suffix(1);
  return text.substr(text.find_last_of(": ") + 1);
}

inline constexpr std::size_t MaxEnumeratorCount = 32;

/// Parses an enumerator. In templates, its name starts with a lowercase letter.
template <class T>
  requires std::is_enum_v<T>
void Parse(Words& words, T& value) {
  static constexpr auto Names = []<std::size_t... I>(std::index_sequence<I...>) {
    return std::array{EnumeratorName<static_cast<T>(I)>()...};
  }(std::make_index_sequence<MaxEnumeratorCount>());
  std::string_view word = words.Next();
  auto isWord = [word](std::string_view name) {
    return std::tolower(name[0]) == word[0] && name.substr(1) == word.substr(1);
  };
  auto found = std::ranges::find_if(Names, isWord);
  if (found == Names.end()) {
    throw std::invalid_argument("\"" + std::string(word) + "\" is not a valid " + std::string(core::NameOf<T>()));
  }
  value = static_cast<T>(found - Names.begin());
}

inline void Parse(const std::string& text, std::string& value, const Theme&) { value = text; }

template <class T>
void Parse(const std::string& text, std::vector<T>& value, const Theme& theme);  // the items are separated by |

template <class T>
void Parse(const std::string& text, T& value, const Theme& theme) {
  Words words(text, theme);
  Parse(words, value);
  if (!words.IsAtEnd()) {
    throw std::invalid_argument("unexpected \"" + std::string(words.Next()) + "\"");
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

/// Sets `value` if the element has the attribute. Reports invalid values.
template <class T>
void Read(const Element& element, std::string_view attribute, const Theme& theme, T& value) {
  if (const std::string* text = element.ReadAttribute(attribute)) {
    try {
      T newValue = value;
      Parse(*text, newValue, theme);
      value = std::move(newValue);
    } catch (const std::exception& exception) {
      element.Report(std::string(attribute) + ": " + exception.what());
    }
  }
}

}  // namespace scene
