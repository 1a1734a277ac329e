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

/// Copies a document without what could do harm: numbers so large that a frame takes minutes, and files on the disk.
/// What is nested so that little text stands for an endless picture is refused.
class Cleaner {
 public:
  std::string Clean(std::string_view document) {
    simdjson::dom::parser parser;
    element root;
    if (parser.allocate(document.size(), MostDepth) || parser.parse(document.data(), document.size()).get(root) ||
        !root.is_object()) {
      throw std::invalid_argument("this is no Lottie document");
    }
    simdjson::dom::array assets;
    if (!root["assets"].get(assets)) {
      for (element asset : assets) {
        _assets.emplace(TextOf(asset, "id"), Asset{asset});
      }
    }
    element layers;
    if (!root["layers"].get(layers) && Cost(layers) > MostCost) {
      throw std::invalid_argument("the Lottie document would take too long to draw");
    }
    Write(root, Usual);
    return _writer.TakeText();
  }

 private:
  struct Range {
    double least;
    double most;
  };
  struct Asset {
    element value;
    double cost = -1;
  };

  static constexpr std::size_t MostDepth = 200;
  static constexpr double MostCost = 200'000;
  static constexpr Range Usual{-10'000, 10'000};
  static constexpr Range Count{0, 100};
  static constexpr Range Dash{0.5, 10'000};
  static constexpr Range Width{0, 1'000};

  static std::string_view TextOf(const element& value, std::string_view key) {
    std::string_view text;
    return value.is_object() && !value[key].get(text) ? text : std::string_view();
  }

  static double LargestIn(const element& value) {
    double largest = 0;
    if (value.is_number()) {
      largest = double(value);
    } else if (value.is_array()) {
      for (element inner : value.get_array()) {
        largest = std::max(largest, LargestIn(inner));
      }
    } else if (value.is_object()) {
      for (auto [key, inner] : value.get_object()) {
        largest = std::max(largest, LargestIn(inner));
      }
    }
    return largest;
  }

  /// How many values there are to draw. Layers may show assets, and repeaters copy the shapes around them.
  double Cost(const element& value) {
    double cost = 1;
    if (value.is_array()) {
      for (element inner : value.get_array()) {
        cost += Cost(inner);
        element copies;
        if (TextOf(inner, "ty") == "rp" && !inner["c"].get(copies)) {
          cost *= 1 + std::min(LargestIn(copies), Count.most);
        }
      }
    } else if (value.is_object()) {
      for (auto [key, inner] : value.get_object()) {
        cost += Cost(inner);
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
      asset.cost = MostCost;  // if it shows itself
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
      for (element inner : value.get_array()) {
        _writer.Next();
        Write(inner, range);
      }
      _writer.End(']');
    } else if (!value.get(number)) {
      _writer.AddNumber(std::clamp(number, range.least, range.most));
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
      Write(value, isCount ? Count : isDash ? Dash : isWidth ? Width : isTime ? Usual : range);
    }
    _writer.End('}');
  }

  std::map<std::string_view, Asset> _assets;
  json::Writer _writer{json::Plain};
};

}  // namespace

Lottie::Lottie(std::string_view document)
    : _animation(rlottie::Animation::loadFromData(Cleaner().Clean(document), "", "", false)) {
  if (!_animation) {
    throw std::invalid_argument("this is no Lottie document");
  }
}

Lottie::~Lottie() = default;

int Lottie::FrameCount() const { return static_cast<int>(_animation->totalFrame()); }

double Lottie::FrameRate() const { return std::max(_animation->frameRate(), 1.0); }

std::vector<std::uint8_t> Lottie::Draw(int frame, int width, int height) {
  auto columns = static_cast<std::size_t>(width);
  auto rows = static_cast<std::size_t>(height);
  std::vector<std::uint32_t> drawn(columns * rows);
  int shown = std::clamp(frame, 0, std::max(FrameCount() - 1, 0));
  _animation->renderSync(static_cast<std::size_t>(shown), rlottie::Surface(drawn.data(), columns, rows, columns * 4));
  std::vector<std::uint8_t> pixels;
  pixels.reserve(drawn.size() * 4);
  for (std::uint32_t pixel : drawn) {
    for (int shift : {16, 8, 0, 24}) {
      pixels.push_back(static_cast<std::uint8_t>(pixel >> shift));
    }
  }
  return pixels;
}

}  // namespace draw
