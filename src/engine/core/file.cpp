#include "file.h"

#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <memory>

namespace fs = std::filesystem;

namespace core {

namespace {

using File = std::unique_ptr<std::FILE, int (*)(std::FILE*)>;

[[noreturn]] void Fail(const char* what, const fs::path& path) {
  throw fs::filesystem_error(what, path, std::error_code(errno, std::generic_category()));
}

/// Writes a file, and returns only when its content has reached the disk and would survive a power failure.
void WriteToDisk(const fs::path& path, std::string_view text) {
  File file(std::fopen(path.c_str(), "wb"), std::fclose);
  bool isPrivate = file && fchmod(fileno(file.get()), S_IRUSR | S_IWUSR) == 0;  // it may contain secrets
  bool isWritten = isPrivate && std::fwrite(text.data(), 1, text.size(), file.get()) == text.size();
  bool isOnDisk = isWritten && std::fflush(file.get()) == 0 && fsync(fileno(file.get())) == 0;
  if (!isOnDisk) {
    int savedErrno = errno;
    std::remove(path.c_str());  // a partial file would waste space on a full disk
    errno = savedErrno;
    Fail("can't write", path);
  }
}

}  // namespace

std::optional<std::string> ReadFile(const fs::path& path) {
  if (!fs::exists(path)) {
    return {};
  }
  File file(std::fopen(path.c_str(), "rb"), std::fclose);
  struct stat status{};  // of the open file, because another one may replace it at any time
  if (!file || fstat(fileno(file.get()), &status) != 0) {
    Fail("can't open", path);
  }
  std::string text(static_cast<std::size_t>(status.st_size), '\0');
  if (std::fread(text.data(), 1, text.size(), file.get()) != text.size()) {
    Fail("can't read", path);
  }
  return text;
}

void WriteFile(const fs::path& path, std::string_view text) {
  if (path.has_parent_path()) {
    fs::create_directories(path.parent_path());
  }
  const fs::path tempPath = path.string() + ".new";
  WriteToDisk(tempPath, text);
  fs::rename(tempPath, path);
}

}  // namespace core
