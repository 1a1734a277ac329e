#include "json_storage.h"

#include "engine/core/file.h"

namespace client {

void JsonStorage::Load() {
  const std::filesystem::path path = FileName();
  try {
    std::optional<std::string> text = ReadFile(path);
    if (text && Read(*text)) {
      return;
    }
  } catch (const std::exception& failure) {
    LogError("{0} is unreadable and becomes {0}.broken: {1}", path.native(), failure.what());
    std::error_code ignored;
    std::filesystem::rename(path, path.string() + ".broken", ignored);
  }
  SetDefaultValue();
  try {
    Save();
  } catch (const std::exception& failure) {
    LogError("There is no save: {0}", failure.what());
  }
}

void JsonStorage::Save() {
  int version = _inMemoryVersion;
  WriteFile(FileName(), Write());
  _savedVersion = version;
}

void JsonStorage::Clear() {
  SetDefaultValue();
  OnChanged();
  try {
    Save();
  } catch (const std::exception& failure) {
    LogError("The old save is still there: {0}", failure.what());  // until the next try
  }
}

void JsonStorage::OnChanged() {
  Changed.Raise();
  ++_inMemoryVersion;
}

}  // namespace client
