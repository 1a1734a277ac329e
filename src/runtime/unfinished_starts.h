#pragma once

#include <filesystem>

namespace client {

/// Counts the starts that have ended badly before the player could do anything. After two in a row the client begins
/// without all that it keeps from servers, as that may be what ends it.
class UnfinishedStarts {
 public:
  /// Begins another start.
  explicit UnfinishedStarts(std::filesystem::path file);
  UnfinishedStarts(const UnfinishedStarts&) = delete;
  UnfinishedStarts& operator=(const UnfinishedStarts&) = delete;
  ~UnfinishedStarts();  // who closes the client early has not ended badly; a failure that unwinds all has

  bool IsCareful() const { return _count >= Enough; }

  /// This start has come through.
  void Forget();

 private:
  static constexpr int Enough = 2;

  const std::filesystem::path _file;
  int _count = 0;
};

}  // namespace client
