#pragma once

#include <filesystem>

#include "client.h"
#include "engine/core/scope.h"
#include "engine/json/json.h"

namespace client {

/// A value that is kept in a file. It counts its changes, so that it need not be written as long as there are none.
class JsonStorage : public Service {
 public:
  Event<> Changed;

  virtual std::filesystem::path FileName() const = 0;
  bool HasUnsavedChanges() const { return _savedVersion != _inMemoryVersion; }

  /// Takes the default value where there is no file. One that cannot be read is kept beside it, as `FileName`.broken.
  virtual void Load();

  /// Throws if the file cannot be written. The changes are then still unsaved.
  void Save();

  /// Goes back to the default value and saves that.
  virtual void Clear();

 protected:
  /// Has to be called for every change of the value.
  void OnChanged();

 private:
  virtual void SetDefaultValue() = 0;
  virtual bool Read(std::string_view text) = 0;  // tells whether it holds a value
  virtual std::string Write() const = 0;

  int _savedVersion = 0;
  int _inMemoryVersion = 0;
};

/// Its value is a record. What a file lacks keeps the value that it has in a new T, which may be another than the
/// default value has.
template <class T>
class JsonStorageOf : public JsonStorage {
 public:
  const T& Value() const { return StorageValue; }

  /// Changes a member of the value, if that is another than before:  storage.Set(&DeviceSave::FontsVersion, 2)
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

  bool Read(std::string_view text) final {
    auto read = json::FromText<std::optional<T>>(text, json::Plain);
    if (!read) {
      throw std::runtime_error(read.error);
    }
    if (read->has_value()) {
      StorageValue = std::move(**read);
    }
    return read->has_value();
  }

  std::string Write() const final { return json::ToText(StorageValue, json::Plain); }
};

}  // namespace client
