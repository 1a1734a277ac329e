#pragma once

namespace json {

/// Determines the JSON names of members that are declared with NamedByOptions.
enum class Names { CamelCase, AsDeclared };

enum class EnumFormat {
  Numbers,
  Names,     // also reads numbers
  Tolerant,  // like Names, but reads unknown values as Enumeration::Fallback
};

/// The time zone of dates that do not specify one.
enum class Zone { Device, Utc };

enum class Escapes {
  Needed,
  Ascii,  // also escapes characters that are not ASCII or have a meaning in HTML
};

/// Options for converting values to and from JSON.
struct Options {
  Names names = Names::AsDeclared;
  bool ignoresCase = false;  // of member names, when reading
  bool rejectsUnknownMembers = false;
  EnumFormat enumFormat = EnumFormat::Numbers;
  Zone defaultZone = Zone::Device;
  int maxDepth = 64;  // of lists and objects, when reading

  bool writesNulls = true;
  Escapes escapes = Escapes::Needed;
  bool isIndented = false;
};

inline constexpr Options RestResponses{
    .names = Names::CamelCase, .ignoresCase = true, .enumFormat = EnumFormat::Tolerant};
inline constexpr Options RestRequests{.enumFormat = EnumFormat::Names};
inline constexpr Options HubPayloads{.names = Names::CamelCase, .ignoresCase = true, .enumFormat = EnumFormat::Names};
inline constexpr Options Plain{};

}  // namespace json
