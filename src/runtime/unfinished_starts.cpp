/*
 * Counts a start in a file up front, and deletes the file once the start succeeds.
 */
#include "unfinished_starts.h"

#include <exception>
#include <fstream>

namespace client {

UnfinishedStarts::UnfinishedStarts(std::filesystem::path file) : _file(std::move(file)) {
  std::ifstream(_file) >> _count;
  // After two failed starts the file holds 2, so the third one is careful.
  std::ofstream(_file) << _count + 1;
}

UnfinishedStarts::~UnfinishedStarts() {
  if (std::uncaught_exceptions() == 0) {
    Forget();
  }
}

void UnfinishedStarts::Forget() {
  std::error_code isGone;
  std::filesystem::remove(_file, isGone);
  _count = 0;
}

}  // namespace client
