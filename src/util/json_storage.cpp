#include "json_storage.h"

#include "engine/core/file.h"

namespace client {

void JsonStorage::Load() {
  if (LoadFile()) {
    return;
  }
  SetDefaultValue();
  try {
    Save();
  } catch (const std::exception& exception) {
    LogError("Failed to save the default values: {0}", exception.what());
  }
}

/// Returns false if the file is missing or contains no value.
bool JsonStorage::LoadFile() {
  const std::filesystem::path path = FileName();
  try {
    std::optional<std::string> text = ReadFile(path);
    return text && Parse(*text);
  } catch (const std::exception& exception) {
    LogError("Can't read {0}, renaming it to {0}.broken: {1}", path.native(), exception.what());
    std::error_code ignored;
    std::filesystem::rename(path, path.string() + ".broken", ignored);
    return false;
  }
}

void JsonStorage::Save() {
  WriteFile(FileName(), Serialize());
  _savedVersion = _inMemoryVersion;
}

void JsonStorage::Clear() {
  SetDefaultValue();
  OnChanged();
  try {
    Save();
  } catch (const std::exception& exception) {
    LogError("Failed to clear the save: {0}", exception.what());  // the file keeps the old value until the next save
  }
}

void JsonStorage::OnChanged() {
  Changed.Raise();
  ++_inMemoryVersion;
}

}  // namespace client
