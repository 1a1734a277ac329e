#pragma once

#include "client.h"
#include "engine/scene/graphics.h"

namespace client {

class LocalizationService;

/// Rich text in the language of the player. It changes with the language. What players have written comes as Literal.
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

  /// A key that is unknown is shown itself.
  void SetText(std::string_view key, Values values = {});
  void SetText(std::string_view key, NamedValues values);

  /// The values are keys, too, and change with the language. What is none stays as it is.
  void SetTextOfKeys(std::string_view key, Values keys);

  void SetTextWithFallback(std::string_view key, std::string_view fallbackText, Values values = {});
  void SetTextWithFallback(std::string_view key, std::string_view fallbackText, const std::vector<std::string>& values);

  /// The keys are for one, few, many and other numbers, as the language has it.
  void SetTextWithPlurals(int number, const std::array<std::string_view, 4>& keys, NamedValues values);

  /// Takes the text itself and no key.
  void SetTextRaw(std::string_view text);
  void ClearText() { SetTextRaw(""); }

 private:
  using Texts = std::vector<std::pair<std::string, std::string>>;  // with their names

  void Set(std::string_view key, std::string_view fallbackText, Texts values);
  void Render();

  Inject<LocalizationService> _localization;
  std::string _key = Setting<std::string>("key");
  std::string _fallbackText = _key;
  std::array<std::string, 4> _pluralKeys;
  int _number = 0;
  Texts _values;
  bool _areValuesKeys = false;
};

/// Several labels that say the same.  <LocalizedTextGroup id="time" texts="left|right"/>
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

/// Sets the text of a label that may be left out, and shows it only if there is one.
void ShowTextIfAny(LocalizedText& label, const std::string& key, const std::string& fallbackText,
                   const std::vector<std::string>& values = {});

/// The key for a number of days.
std::string_view GetDaysKey(int days);

}  // namespace client
