#pragma once

#include "ui/widgets/quarn_mobile_input.h"
#include "util/rate_limiter.h"

namespace client {

/// Looks for what is written in a SearchFieldContainer.
class ISearchHandler {
 public:
  virtual ~ISearchHandler() = default;

  virtual void Search(const std::string& query) = 0;
  virtual void ClearSearch() = 0;
};

/// Where the player writes whom to look for. It searches while he writes, but not for every letter.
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
  bool IsValid() const;
  void ShowState();

  Setting<float> _searchDelay{"searchDelay", 0.25f};
  Setting<float> _minDelayBetweenSearches{"pause", 0.5f};
  Setting<int> _minCharsToSearch{"least", 3};
  Setting<int> _maxCharsToSearch{"longest", 14};
  Child<QuarnMobileInput> _field{"field"};
  Child<Button> _searchButton{"search"};
  Child<Button> _clearButton{"clear"};
  Child<Animator> _animator{"animator"};
  ISearchHandler* _searchHandler = nullptr;
  std::string _lastQuery;
  double _lastSearchTime = 0;  // in real time
  bool _isActive = false;
  CancellationSource _searching;
};

}  // namespace client
