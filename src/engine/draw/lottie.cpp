#include "lottie.h"

#include <rlottie.h>
#include <simdjson.h>

#include <algorithm>
#include <map>
#include <stdexcept>
#include <string>

#include "engine/json/writer.h"

namespace draw {
namespace {

using simdjson::dom::element;

/// Copies a document, but removes references to files, and limits numbers that would make a frame take minutes. Rejects
/// documents that grow too large through nested references.
class Sanitizer {
 public:
  std::string Sanitize(std::string_view document) {
    simdjson::dom::parser parser;
    element root;
    if (parser.allocate(document.size(), MaxDepth) || parser.parse(document.data(), document.size()).get(root) ||
        !root.is_object()) {
      throw std::invalid_argument("invalid Lottie document");
    }
    simdjson::dom::array assets;
    if (!root["assets"].get(assets)) {
      for (element asset : assets) {
        _assets.emplace(TextOf(asset, "id"), Asset{asset});
      }
    }
    element layers;
    if (!root["layers"].get(layers) && Cost(layers) > MaxCost) {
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
    double cost = -1;
  };

  static constexpr std::size_t MaxDepth = 200;
  static constexpr double MaxCost = 200'000;
  static constexpr Range DefaultRange{-10'000, 10'000};
  static constexpr Range CountRange{0, 100};
  static constexpr Range DashRange{0.5, 10'000};
  static constexpr Range WidthRange{0, 1'000};

  static std::string_view TextOf(const element& value, std::string_view key) {
    std::string_view text;
    return value.is_object() && !value[key].get(text) ? text : std::string_view();
  }

  static double MaxNumberIn(const element& value) {
    double largest = 0;
    if (value.is_number()) {
      largest = double(value);
    } else if (value.is_array()) {
      for (element child : value.get_array()) {
        largest = std::max(largest, MaxNumberIn(child));
      }
    } else if (value.is_object()) {
      for (auto [key, child] : value.get_object()) {
        largest = std::max(largest, MaxNumberIn(child));
      }
    }
    return largest;
  }

  /// Estimates the number of values to draw. Layers can reference assets, and repeaters copy the shapes around them.
  double Cost(const element& value) {
    double cost = 1;
    if (value.is_array()) {
      for (element child : value.get_array()) {
        cost += Cost(child);
        element copies;
        if (TextOf(child, "ty") == "rp" && !child["c"].get(copies)) {
          cost *= 1 + std::min(MaxNumberIn(copies), CountRange.max);
        }
      }
    } else if (value.is_object()) {
      for (auto [key, child] : value.get_object()) {
        cost += Cost(child);
      }
      cost += CostOfAsset(TextOf(value, "refId"));
    }
    return cost;
  }

  double CostOfAsset(std::string_view id) {
    auto found = _assets.find(id);
    if (found == _assets.end()) {
      return 0;
    }
    Asset& asset = found->second;
    if (asset.cost < 0) {
      asset.cost = MaxCost;  // in case it references itself
      asset.cost = Cost(asset.value);
    }
    return asset.cost;
  }

  void Write(const element& value, const Range& range) {
    double number = 0;
    if (value.is_object()) {
      WriteObject(value, range);
    } else if (value.is_array()) {
      _writer.Begin('[');
      for (element child : value.get_array()) {
        _writer.Next();
        Write(child, range);
      }
      _writer.End(']');
    } else if (!value.get(number)) {
      _writer.AddNumber(std::clamp(number, range.min, range.max));
    } else {
      _writer.AddJson(simdjson::minify(value));
    }
  }

  void WriteObject(const element& object, const Range& range) {
    std::string_view type = TextOf(object, "ty");
    std::string_view name = TextOf(object, "n");
    _writer.Begin('{');
    for (auto [key, value] : object.get_object()) {
      std::string_view text;
      bool isFile = (key == "u" || key == "p") && !value.get(text) && !text.starts_with("data:");
      if (isFile) {
        continue;
      }
      bool isCount = (type == "sr" && key == "pt") || (type == "rp" && key == "c");
      bool isDash = (name == "d" || name == "g") && key == "v";
      bool isWidth = (type == "st" || type == "gs") && key == "w";
      bool isTime = key == "t" || key == "i" || key == "o";
      _writer.Name(key);
      Write(value, isCount ? CountRange : isDash ? DashRange : isWidth ? WidthRange : isTime ? DefaultRange : range);
    }
    _writer.End('}');
  }

  std::map<std::string_view, Asset> _assets;
  json::Writer _writer{json::Plain};
};

}  // namespace

Lottie::Lottie(std::string_view document)
    : _animation(rlottie::Animation::loadFromData(Sanitizer().Sanitize(document), "", "", false)) {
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
  std::vector<std::uint8_t> pixels;
  pixels.reserve(argbPixels.size() * 4);
  for (std::uint32_t pixel : argbPixels) {
    for (int shift : {16, 8, 0, 24}) {
      pixels.push_back(static_cast<std::uint8_t>(pixel >> shift));
    }
  }
  return pixels;
}

}  // namespace draw
