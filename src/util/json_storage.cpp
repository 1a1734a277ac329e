/*
 * Keeps a value in step with its JSON file. A load that finds no usable file falls back to the
 * default and schedules a save, and a change raises the event before it schedules one.
 */
#include "json_storage.h"

#include "engine/core/file.h"

namespace client {

void JsonStorage::Load() {
  if (!LoadFile()) {
    SetDefaultValue();
    ScheduleSave();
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
    // With an error code, a failed rename does not throw, so Load still gets to set the default.
    std::error_code ignored;
    std::filesystem::rename(path, path.string() + ".broken", ignored);
    return false;
  }
}

std::function<void()> JsonStorage::PrepareSave() const {
  // Captures copies of the path and text, so the returned function does not use this object.
  return [path = FileName(), text = Serialize()] {
    WriteFile(path, text);
    LogInfo("Saved storage: {0}", path.native());
  };
}

void JsonStorage::Clear() {
  SetDefaultValue();
  OnChanged();
}

void JsonStorage::OnChanged() {
  Changed.Raise();
  ScheduleSave();
}

}  // namespace client
