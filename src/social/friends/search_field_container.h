#pragma once

#include "ui/widgets/quarn_mobile_input.h"
#include "util/cancellation_scope.h"

namespace client {

/// Performs the searches for a SearchFieldContainer.
class ISearchHandler {
 public:
  virtual ~ISearchHandler() = default;

  virtual void Search(const std::string& query) = 0;
  virtual void ClearSearch() = 0;
};

/// A text field that searches while the player is typing, but not on every keystroke.
class SearchFieldContainer : public Component {
 public:
  SearchFieldContainer();

  void SetSearchHandler(ISearchHandler* handler) { _searchHandler = handler; }
  void ClearSearch();

 private:
  void OnTextChanged(const std::string& text);
  void OnSearchButton();
  Task<> OnFocusChanged(bool isFocused);
  Task<> SearchAfter(double seconds);
  double GetSecondsUntilNextSearch() const;
  bool IsValid() const;
  void ShowState();

  Setting<float> _searchDelay{"searchDelay", 0.25f};
  Setting<float> _minDelayBetweenSearches{"minDelayBetweenSearches", 0.5f};
  Setting<int> _minCharsToSearch{"minCharsToSearch", 3};
  Setting<int> _maxCharsToSearch{"maxCharsToSearch", 14};
  Child<QuarnMobileInput> _field{"field"};
  Child<Button> _searchButton{"search"};
  Child<Button> _clearButton{"clear"};
  Child<Animator> _animator{"animator"};
  ISearchHandler* _searchHandler = nullptr;
  std::optional<double> _lastSearchTime;  // on the real-time clock
  bool _isTextSearched = false;           // the player has not edited the text since the last search
  bool _isActive = false;                 // the clear button replaces the search button
  CancellationScope _searchCancellation;
};

}  // namespace client
