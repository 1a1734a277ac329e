/*
 * Keeps the key and values behind a label, not only the finished text, so that Render can build
 * the text again whenever the localization service reports an update. The setters for translated
 * text store their input and then call Render. A label is in one of three modes: a set key, plural
 * keys without a key, or neither for raw text, which updates leave alone.
 */
#include "localized_text.h"

#include "services/texts/localization_service.h"

namespace client {

namespace {

std::string ToText(const Argument& value) { return Format("{0}", {value}); }

template <class Values>
NamedTexts ToNumberedTexts(const Values& values) {
  NamedTexts texts;
  for (const Argument& value : values) {
    // The size before insertion serves as the name, so the first value fills {0} and the second
    // {1}.
    std::string number = std::to_string(texts.size());
    texts.emplace_back(std::move(number), ToText(value));
  }
  return texts;
}

NamedTexts ToNamedTexts(LocalizedText::NamedValues values) {
  NamedTexts texts;
  for (const auto& [name, value] : values) {
    texts.emplace_back(name, ToText(value));
  }
  return texts;
}

}  // namespace

LocalizedText::LocalizedText() {
  EnableRichText();
  _localization->Updated.Add(this, &LocalizedText::Render);
  std::string key = Setting<std::string>("key");
  if (!key.empty()) {
    SetText(key);
  }
}

void LocalizedText::Set(std::string_view key, std::string_view fallbackText, NamedTexts values) {
  // A set key takes precedence in Render, so plural keys left from an earlier call need no reset.
  _key = key;
  _fallbackText = fallbackText;
  _values = std::move(values);
  _shouldTranslateValues = false;
  Render();
}

void LocalizedText::SetText(std::string_view key, Values values) { SetTextWithFallback(key, key, values); }

void LocalizedText::SetText(std::string_view key, NamedValues values) { Set(key, key, ToNamedTexts(values)); }

void LocalizedText::SetTextWithLocalizedValues(std::string_view key, Values keys) {
  SetText(key, keys);
  _shouldTranslateValues = true;  // SetText has reset it
  Render();
}

void LocalizedText::SetTextWithFallback(std::string_view key, std::string_view fallbackText, Values values) {
  Set(key, fallbackText, ToNumberedTexts(values));
}

void LocalizedText::SetTextWithFallback(std::string_view key, std::string_view fallbackText,
                                        const std::vector<std::string>& values) {
  Set(key, fallbackText, ToNumberedTexts(values));
}

void LocalizedText::SetTextWithPlurals(int number, const std::array<std::string_view, 4>& keys, NamedValues values) {
  _key.reset();
  _number = number;
  // Copied into owned strings, because Render reads them again after later updates, when the
  // caller's views may no longer be valid.
  std::ranges::copy(keys, _pluralKeys.begin());
  _values = ToNamedTexts(values);
  _shouldTranslateValues = false;
  Render();
}

void LocalizedText::SetTextRaw(std::string_view text) {
  _key.reset();
  // With the plural keys left in place, the next update would replace the raw text.
  _pluralKeys = {};
  Text::SetText(text);
}

void LocalizedText::Render() {
  if (_key) {
    // Translate a copy, so that _values still holds the keys for the next language.
    NamedTexts values = _values;
    if (_shouldTranslateValues) {
      for (auto& [name, value] : values) {
        value = _localization->GetTranslation(value, value);
      }
    }
    Text::SetText(FillPlaceholders(_localization->GetTranslation(*_key, _fallbackText), values));
  } else if (!_pluralKeys[0].empty()) {
    const auto& [one, few, many, other] = _pluralKeys;
    std::string_view key = _localization->ChoosePluralKey(_number, one, few, many, other);
    Text::SetText(FillPlaceholders(_localization->GetTranslationWithFallbackKey(key, other), _values));
  }
}

void ShowTextIfAny(LocalizedText& label, const std::string& key, const std::string& fallbackText,
                   const std::vector<std::string>& values) {
  label.SetActive(!key.empty() || !fallbackText.empty());
  label.SetTextWithFallback(key, fallbackText, values);
}

// Numbers that end in 10 to 19 take the many form whatever their last digit: 1 and 21 give
// days_one, 3 and 23 give days_few, but 11, 13 and 25 give days_many.
std::string_view GetDaysKey(int days) {
  int lastDigit = days % 10;
  int lastTwoDigits = days % 100;
  bool isTeen = lastTwoDigits >= 10 && lastTwoDigits <= 19;
  if (lastDigit == 1 && !isTeen) {
    return "currency.text.days_one";
  }
  if (lastDigit >= 2 && lastDigit <= 4 && !isTeen) {
    return "currency.text.days_few";
  }
  return "currency.text.days_many";
}

}  // namespace client
