#include "lottie.h"

#include <rlottie.h>
#include <simdjson.h>

#include <algorithm>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>

#include "engine/json/writer.h"

namespace draw {
namespace {

using simdjson::dom::element;

/// Makes an untrusted Lottie document safe to draw. Removes references to files, and limits numbers that would make a
/// single frame take minutes. Rejects documents that become too large because of nested references.
class Sanitizer {
 public:
  /// Throws std::invalid_argument if the document is invalid or too expensive to draw.
  std::string Sanitize(std::string_view document) {
    simdjson::dom::parser parser;
    element root;
    bool isParsed = parser.allocate(document.size(), MaxDepth) == simdjson::SUCCESS &&
                    parser.parse(document.data(), document.size()).get(root) == simdjson::SUCCESS;
    if (!isParsed || !root.is_object()) {
      throw std::invalid_argument("invalid Lottie document");
    }
    simdjson::dom::array assets;
    if (root["assets"].get(assets) == simdjson::SUCCESS) {
      for (element asset : assets) {
        _assets.emplace(GetText(asset, "id"), Asset{asset});
      }
    }
    element layers;
    if (root["layers"].get(layers) == simdjson::SUCCESS && EstimateCost(layers) > MaxCost) {
      throw std::invalid_argument("the Lottie document would take too long to draw");
    }
    Write(root, DefaultRange);
    return _writer.TakeText();
  }

 private:
  struct Range {
    double min;
    double max;
  };
  struct Asset {
    element value;
    double cost = -1;  // not estimated yet
  };

  // Types of shapes.
  static constexpr std::string_view Star = "sr";
  static constexpr std::string_view Repeater = "rp";
  static constexpr std::string_view Stroke = "st";
  static constexpr std::string_view GradientStroke = "gs";

  static constexpr std::size_t MaxDepth = 200;
  static constexpr double MaxCost = 200'000;
  static constexpr Range DefaultRange{-10'000, 10'000};
  static constexpr Range CountRange{0, 100};
  static constexpr Range DashRange{0.5, 10'000};
  static constexpr Range WidthRange{0, 1'000};

  /// Returns a string member, or an empty string if there is none.
  static std::string_view GetText(const element& value, std::string_view key) {
    std::string_view text;
    if (value.is_object() && value[key].get(text) == simdjson::SUCCESS) {
      return text;
    }
    return {};
  }

  static double FindMaxNumber(const element& value) {
    double largest = 0;
    if (value.is_number()) {
      largest = double(value);
    } else if (value.is_array()) {
      for (element child : value.get_array()) {
        largest = std::max(largest, FindMaxNumber(child));
      }
    } else if (value.is_object()) {
      for (auto [key, child] : value.get_object()) {
        largest = std::max(largest, FindMaxNumber(child));
      }
    }
    return largest;
  }

  /// Estimates how many values have to be processed to draw `value`. Layers can reference assets, and repeaters copy
  /// the shapes before them, so a small document can be expensive.
  double EstimateCost(const element& value) {
    double cost = 1;
    if (value.is_array()) {
      for (element child : value.get_array()) {
        cost += EstimateCost(child);
        element copies;
        if (GetText(child, "ty") == Repeater && child["c"].get(copies) == simdjson::SUCCESS) {
          cost *= 1 + std::min(FindMaxNumber(copies), CountRange.max);
        }
      }
    } else if (value.is_object()) {
      for (auto [key, child] : value.get_object()) {
        cost += EstimateCost(child);
      }
      cost += EstimateAssetCost(GetText(value, "refId"));
    }
    return cost;
  }

  double EstimateAssetCost(std::string_view id) {
    auto found = _assets.find(id);
    if (found == _assets.end()) {
      return 0;
    }
    Asset& asset = found->second;
    if (asset.cost < 0) {
      asset.cost = MaxCost;  // in case it references itself
      asset.cost = EstimateCost(asset.value);
    }
    return asset.cost;
  }

  /// Copies a value. Clamps all numbers in it to `range`, except for those whose keys have a range of their own.
  void Write(const element& value, const Range& range) {
    if (value.is_object()) {
      WriteObject(value, range);
    } else if (value.is_array()) {
      _writer.Begin('[');
      for (element child : value.get_array()) {
        _writer.Next();
        Write(child, range);
      }
      _writer.End(']');
    } else if (value.is_number()) {
      _writer.AddNumber(std::clamp(double(value), range.min, range.max));
    } else {
      _writer.AddJson(simdjson::minify(value));
    }
  }

  void WriteObject(const element& object, const Range& range) {
    std::string_view type = GetText(object, "ty");
    std::string_view name = GetText(object, "n");
    _writer.Begin('{');
    for (auto [key, value] : object.get_object()) {
      if (!IsFileReference(key, value)) {
        _writer.AddName(key);
        Write(value, FindRange(type, name, key).value_or(range));
      }
    }
    _writer.End('}');
  }

  /// Returns true if the value is the folder or the name of a picture file, rather than an embedded picture.
  static bool IsFileReference(std::string_view key, const element& value) {
    std::string_view text;
    bool isPath = (key == "u" || key == "p") && value.get(text) == simdjson::SUCCESS;
    return isPath && !text.starts_with("data:");
  }

  /// Returns the range for the member `key` of an object with this type and name. Returns std::nullopt if the member
  /// has no range of its own.
  static std::optional<Range> FindRange(std::string_view type, std::string_view name, std::string_view key) {
    bool isPointCount = type == Star && key == "pt";
    bool isCopyCount = type == Repeater && key == "c";
    if (isPointCount || isCopyCount) {
      return CountRange;
    }
    bool isDashOrGap = (name == "d" || name == "g") && key == "v";
    if (isDashOrGap) {
      return DashRange;
    }
    if ((type == Stroke || type == GradientStroke) && key == "w") {
      return WidthRange;
    }
    // The range of an animated value also applies inside its keyframes, but not to their times and easing.
    bool isTimeOrEasing = key == "t" || key == "i" || key == "o";
    if (isTimeOrEasing) {
      return DefaultRange;
    }
    return {};
  }

  std::map<std::string_view, Asset> _assets;
  json::Writer _writer{json::Plain};
};

}  // namespace

Lottie::Lottie(std::string_view document)
    : _animation(rlottie::Animation::loadFromData(Sanitizer().Sanitize(document), /*key=*/"", /*resourcePath=*/"",
                                                  /*cachePolicy=*/false)) {
  if (!_animation) {
    throw std::invalid_argument("invalid Lottie document");
  }
}

Lottie::~Lottie() = default;

int Lottie::FrameCount() const { return static_cast<int>(_animation->totalFrame()); }

double Lottie::FrameRate() const { return std::max(_animation->frameRate(), 1.0); }

std::vector<std::uint8_t> Lottie::Draw(int frame, int width, int height) {
  auto columns = static_cast<std::size_t>(width);
  auto rows = static_cast<std::size_t>(height);
  std::vector<std::uint32_t> argbPixels(columns * rows);
  int frameIndex = std::clamp(frame, 0, std::max(FrameCount() - 1, 0));
  _animation->renderSync(static_cast<std::size_t>(frameIndex),
                         rlottie::Surface(argbPixels.data(), columns, rows, columns * 4));
  std::vector<std::uint8_t> rgbaPixels;
  rgbaPixels.reserve(argbPixels.size() * 4);
  for (std::uint32_t pixel : argbPixels) {
    for (int shift : {16, 8, 0, 24}) {
      rgbaPixels.push_back(static_cast<std::uint8_t>(pixel >> shift));
    }
  }
  return rgbaPixels;
}

}  // namespace draw
