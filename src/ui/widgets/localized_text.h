#pragma once

#include "client.h"
#include "engine/scene/graphics.h"
#include "util/text_helper.h"

namespace client {

class LocalizationService;

/// Rich text in the player's language. It is updated when the language changes. Pass text written by players through
/// EscapeMarkup.
///
///   <LocalizedText id="title" style="title" key="ui.settings.title"/>
///
///   _title->SetText("ui.shop.title.packs", {count, name});       // for {0} and {1}
///   _title->SetText("ui.shop.title.packs", {{"count", count}});  // for {count}
class LocalizedText : public Text {
 public:
  using Values = std::initializer_list<Argument>;
  using NamedValues = std::initializer_list<std::pair<std::string_view, Argument>>;

  LocalizedText();

  /// Shows the translation of `key`, or the key itself if it is unknown.
  void SetText(std::string_view key, Values values = {});
  void SetText(std::string_view key, NamedValues values);

  /// Like SetText, but the values are localization keys, too, and are translated. Unknown keys are shown unchanged.
  void SetTextWithLocalizedValues(std::string_view key, Values keys);

  void SetTextWithFallback(std::string_view key, std::string_view fallbackText, Values values = {});
  void SetTextWithFallback(std::string_view key, std::string_view fallbackText, const std::vector<std::string>& values);

  /// Chooses the key for the plural form that `number` requires. The order of the keys is: one, few, many, other.
  void SetTextWithPlurals(int number, const std::array<std::string_view, 4>& keys, NamedValues values);

  /// Shows `text` without translating it.
  void SetTextRaw(std::string_view text);
  void ClearText() { SetTextRaw(""); }

 private:
  void Set(std::string_view key, std::string_view fallbackText, NamedTexts values);
  void Render();

  Inject<LocalizationService> _localization;
  std::optional<std::string> _key;  // none if the label shows a plural or an untranslated text
  std::string _fallbackText;
  std::array<std::string, 4> _pluralKeys;
  int _number = 0;
  NamedTexts _values;
  bool _shouldTranslateValues = false;
};

/// Sets the same text on several labels.  <LocalizedTextGroup id="time" texts="left|right"/>
class LocalizedTextGroup : public Attachment {
 public:
  void SetText(std::string_view key, LocalizedText::Values values = {}) {
    ForEach([&](LocalizedText& label) { label.SetText(key, values); });
  }
  void SetTextRaw(std::string_view text) {
    ForEach([&](LocalizedText& label) { label.SetTextRaw(text); });
  }

 private:
  void ForEach(const std::function<void(LocalizedText&)>& visit) {
    for (const Node* node : *_texts) {
      visit(*node->Find<LocalizedText>());
    }
  }

  Setting<std::vector<Node*>> _texts{"texts"};
};

/// Sets the text of a label, or hides the label if there is neither a key nor a fallback text.
void ShowTextIfAny(LocalizedText& label, const std::string& key, const std::string& fallbackText,
                   const std::vector<std::string>& values = {});

/// Returns the localization key for a number of days, such as "2 days". Uses Russian plural rules in all languages.
std::string_view GetDaysKey(int days);

}  // namespace client
