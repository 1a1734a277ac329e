#pragma once

#include <filesystem>

#include "client.h"
#include "engine/core/background_saver.h"
#include "engine/core/scope.h"
#include "engine/json/json.h"

namespace client {

/// Stores a value in a JSON file.
class JsonStorage : public BackgroundSaver {
 public:
  Event<> Changed;

  virtual std::filesystem::path FileName() const = 0;

  /// Loads the value, or uses the default if there is no valid file. Renames an invalid file by appending ".broken".
  virtual void Load();

  /// Resets the value to the default.
  virtual void Clear();

 protected:
  /// Must be called after every change of the value.
  void OnChanged();

 private:
  void OnStart() override { Load(); }
  bool LoadFile();
  std::function<void()> PrepareSave() const override;

  virtual void SetDefaultValue() = 0;
  virtual bool Parse(std::string_view text) = 0;  // returns false if the text contains no value
  virtual std::string Serialize() const = 0;
};

/// A JsonStorage for values of type T. Members that are missing from the file get the initial values declared in T, not
/// those from GetDefaultValue.
template <class T>
class JsonStorageOf : public JsonStorage {
 public:
  const T& Value() const { return StorageValue; }

  /// Sets a member of the value, for example storage.Set(&DeviceSave::FontsVersion, 2).
  template <class Record, class Member>
  void Set(Member Record::* member, std::type_identity_t<Member> value) {
    if (StorageValue.*member != value) {
      StorageValue.*member = std::move(value);
      OnChanged();
    }
  }

 protected:
  virtual T GetDefaultValue() const = 0;

  T StorageValue;

 private:
  void SetDefaultValue() final { StorageValue = GetDefaultValue(); }

  bool Parse(std::string_view text) final {
    auto parsedValue = json::FromText<std::optional<T>>(text, json::Plain);
    if (!parsedValue) {
      throw std::runtime_error(parsedValue.error);
    }
    if (parsedValue->has_value()) {
      StorageValue = std::move(**parsedValue);
    }
    return parsedValue->has_value();
  }

  std::string Serialize() const final { return json::ToText(StorageValue, json::Plain); }
};

}  // namespace client
