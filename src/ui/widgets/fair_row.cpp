#include "fair_row.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/graphics.h"

namespace client {

namespace {

/// Text that is shortened ends before its room does, as it loses whole letters.
float WidthOf(Node& part, float most) {
  float width = part.Fit(Width);
  if (width <= most) {
    return width;
  }
  auto* text = part.Find<Text>();
  return text ? std::min(std::ceil(text->WidthIn(most)), most) : most;
}

}  // namespace

void FairRow::Arrange(Axis axis) {
  if (axis != Width) {
    return Row::Arrange(axis);
  }
  std::vector<Node*> parts;
  std::ranges::copy_if(GetNode().Children(), std::back_inserter(parts), &Node::IsActive);
  std::vector<Node*> bySize = parts;
  std::ranges::sort(bySize, {}, [](Node* part) { return part->Fit(Width); });
  float room = GetNode().Size(Width) + Spacing();
  float most = room;
  for (std::size_t i = 0; i < bySize.size(); ++i) {
    most = room / static_cast<float>(bySize.size() - i) - Spacing();
    room -= std::min(bySize[i]->Fit(Width), most) + Spacing();
  }
  float start = 0;
  float spare = 0;  // which a shortened part has left to the next one
  for (Node* part : parts) {
    bool isLong = part->Fit(Width) > most;
    float width = WidthOf(*part, isLong ? most + spare : most);
    spare = isLong ? most + spare - width : spare;
    part->Put(Width, start, width);
    start += width + Spacing();
  }
}

}  // namespace client
