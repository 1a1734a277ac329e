#pragma once

#include <optional>
#include <string>

#include "engine/json/json.h"

namespace net {

enum class HubMessageType {
  Handshake,
  Invocation,
  StreamItem,
  Completion,
  StreamInvocation,
  CancelInvocation,
  Ping,
  Close,
};

/// A message between the two ends of a hub connection. Which members are set depends on `Type`.
struct HubMessage {
  HubMessageType Type = HubMessageType::Handshake;  // handshakes arrive without a type
  std::optional<std::string> InvocationId{};
  std::optional<std::string> Target{};
  json::Raw Arguments{};  // a list
  json::Raw Result{};
  std::optional<std::string> Error{};
  std::optional<bool> AllowReconnect{};

  JSON(Type, InvocationId, Target, Arguments, Result, Error, AllowReconnect)
};

inline constexpr json::Options HubProtocol{.names = json::Names::CamelCase, .writesNulls = false};
inline constexpr char HubSeparator = '\x1E';  // ends each message

inline std::string Serialize(const HubMessage& message) { return json::ToText(message, HubProtocol) + HubSeparator; }

/// The arguments of a call, sent as a list.
template <class... T>
struct HubArguments {
  std::tuple<T...> values;
};

template <class... T, std::size_t... I>
void ReadArgument(const json::Reader& reader, std::size_t index, std::tuple<T...>& values, std::index_sequence<I...>) {
  ((I == index ? Read(reader, std::get<I>(values)) : void()), ...);
}

/// Ignores extra arguments.
template <class... T>
void Read(const json::Reader& reader, HubArguments<T...>& arguments) {
  if (reader.GetSize() < sizeof...(T)) {
    reader.Fail("too few arguments");
  }
  std::size_t index = 0;
  reader.ForEachElement([&](const json::Reader& element) {
    ReadArgument(element, index, arguments.values, std::index_sequence_for<T...>());
    ++index;
  });
}

template <class... T>
void Write(json::Writer& writer, const HubArguments<T...>& arguments) {
  writer.Begin('[');
  std::apply([&](const T&... value) { ((writer.Next(), Write(writer, value)), ...); }, arguments.values);
  writer.End(']');
}

template <class T>
using HubValue = std::conditional_t<std::convertible_to<T, std::string_view>, std::string, T>;

template <class... T>
json::Raw WriteArguments(const T&... values) {
  return {json::ToText(HubArguments<HubValue<T>...>{{values...}}, json::HubPayloads)};
}

}  // namespace net
