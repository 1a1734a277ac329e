#include "search_field_container.h"

namespace client {

SearchFieldContainer::SearchFieldContainer() {
  _field->TextChanged.Add(this, &SearchFieldContainer::OnTextChanged);
  _field->FocusChanged.Add(this, &SearchFieldContainer::OnFocusChanged);
  _field->Submitted.Add(this, [this] { return SearchAfter(0); });
  _searchButton->Clicked.Add(this, &SearchFieldContainer::OnSearchButton);
  _clearButton->Clicked.Add(this, [this] {
    ClearSearch();
    _searchHandler->ClearSearch();
  });
}

void SearchFieldContainer::OnTextChanged(const std::string& text) {
  _isActive = true;  // also after it was cleared, which leaves the focus here
  _lastQuery.clear();
  std::exchange(_searching, {}).Cancel();
  ShowState();
  if (text.empty()) {
    _searchHandler->ClearSearch();
  } else {
    Start(SearchAfter(_searchDelay));
  }
}

void SearchFieldContainer::OnSearchButton() {
  if (_isActive) {
    Start(SearchAfter(0));
  }
  _field->Select();
}

/// Who has left the field for a moment is still searching.
Task<> SearchFieldContainer::OnFocusChanged(bool isFocused) {
  constexpr double SecondsToReturn = 100;
  if (!isFocused) {
    co_await Delay(SecondsToReturn);
  }
  _isActive = isFocused;
  ShowState();
}

Task<> SearchFieldContainer::SearchAfter(double seconds) {
  std::exchange(_searching, {}).Cancel();
  CancellationToken token = _searching;
  const Clock& time = Loop::Current().RealTime;
  if (seconds > 0) {
    co_await Delay(seconds, token);
  }
  if (double pause = _lastSearchTime + _minDelayBetweenSearches - time.Now(); _lastSearchTime > 0 && pause > 0) {
    co_await Delay(pause, token);
  }
  co_await NextFrame(token);
  const std::string query = _field->GetText();
  if (IsValid() && !query.empty() && query != _lastQuery) {
    _lastQuery = query;
    _lastSearchTime = time.Now();
    _searchHandler->Search(query);
  }
}

bool SearchFieldContainer::IsValid() const {
  auto length = static_cast<int>(_field->Length());
  return length == 0 || (length >= _minCharsToSearch && length <= _maxCharsToSearch);
}

void SearchFieldContainer::ShowState() {
  enum State { Default, Selected, Error };
  bool isValid = IsValid();
  _searchButton->SetActive(isValid && !_isActive);
  _clearButton->SetActive(!isValid || _isActive);
  _animator->Set("IsShow", !isValid);
  _animator->Set("State", !isValid ? Error : _isActive ? Selected : Default);
}

void SearchFieldContainer::ClearSearch() {
  std::exchange(_searching, {}).Cancel();
  _field->SetText("");
  _lastQuery.clear();
  _isActive = false;
  ShowState();
}

}  // namespace client
