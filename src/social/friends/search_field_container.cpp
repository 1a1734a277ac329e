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
  _isActive = true;  // it is false after a tap on the clear button, although the field keeps the focus
  _isTextSearched = false;
  _searchCancellation.CancelPending();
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
  _field->Focus();
}

/// Keeps the search active for a long time after the field loses focus, so that the player can still clear it while
/// looking at the results. If the player is typing again by then, OnTextChanged() reactivates it.
Task<> SearchFieldContainer::OnFocusChanged(bool isFocused) {
  constexpr double DeactivationDelaySeconds = 100;
  if (!isFocused) {
    co_await Delay(DeactivationDelaySeconds);
  }
  _isActive = isFocused;
  ShowState();
}

/// Starts a search after a delay, which is longer if the last search was only a moment ago. Cancels the previous call
/// if it is still waiting.
Task<> SearchFieldContainer::SearchAfter(double seconds) {
  _searchCancellation.CancelPending();
  CancellationToken token = _searchCancellation.Token();
  if (seconds > 0) {
    co_await Delay(seconds, token);
  }
  double secondsUntilAllowed = GetSecondsUntilNextSearch();
  if (secondsUntilAllowed > 0) {
    co_await Delay(secondsUntilAllowed, token);
  }
  co_await NextFrame(token);  // several calls in the same frame start only one search
  const std::string query = _field->GetText();
  if (IsValid() && !query.empty() && !_isTextSearched) {
    _isTextSearched = true;
    _lastSearchTime = Loop::Current().RealTime.Now();
    _searchHandler->Search(query);
  }
}

double SearchFieldContainer::GetSecondsUntilNextSearch() const {
  return _lastSearchTime ? *_lastSearchTime + _minDelayBetweenSearches - Loop::Current().RealTime.Now() : 0;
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
  _animator->Set("IsShow", !isValid);  // shows or hides the error text
  if (!isValid) {
    _animator->Set("State", Error);
  } else {
    _animator->Set("State", _isActive ? Selected : Default);
  }
}

void SearchFieldContainer::ClearSearch() {
  _searchCancellation.CancelPending();
  _field->SetText("");
  _isTextSearched = false;
  _isActive = false;
  ShowState();
}

}  // namespace client
