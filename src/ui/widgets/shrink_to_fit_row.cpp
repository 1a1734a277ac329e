#include "shrink_to_fit_row.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/graphics.h"

namespace client {

namespace {

/// Returns the width that a child needs, up to `maxWidth`. Shortened text can need less, because it loses whole
/// letters.
float WidthOf(Node& child, float maxWidth) {
  float width = child.PreferredSize(Width);
  if (width <= maxWidth) {
    return width;
  }
  auto* text = child.Find<Text>();
  return text ? std::min(std::ceil(text->MeasureWidth(maxWidth)), maxWidth) : maxWidth;
}

/// Returns the width to which the longest children must be shortened, so that all of them fit into the row.
float FindMaxWidth(std::vector<Node*> children, float rowWidth, float spacing) {
  std::ranges::sort(children, {}, [](Node* child) { return child->PreferredSize(Width); });
  float childCount = static_cast<float>(children.size());
  float remainingWidth = rowWidth - (childCount - 1) * spacing;
  float equalShare = remainingWidth;
  for (Node* child : children) {  // those that need less than an equal share leave more for the others
    equalShare = remainingWidth / childCount;
    remainingWidth -= std::min(child->PreferredSize(Width), equalShare);
    --childCount;
  }
  return equalShare;
}

}  // namespace

void ShrinkToFitRow::Arrange(Axis axis) {
  if (axis != Width) {
    return Row::Arrange(axis);
  }
  std::vector<Node*> children;
  std::ranges::copy_if(GetNode().Children(), std::back_inserter(children), &Node::IsActive);
  float maxWidth = FindMaxWidth(children, GetNode().Size(Width), Spacing());
  float start = 0;
  float spareWidth = 0;  // left over by a shortened child for the next one
  for (Node* child : children) {
    bool isTooWide = child->PreferredSize(Width) > maxWidth;
    float availableWidth = isTooWide ? maxWidth + spareWidth : maxWidth;
    float width = WidthOf(*child, availableWidth);
    if (isTooWide) {
      spareWidth = availableWidth - width;
    }
    child->SetBounds(Width, start, width);
    start += width + Spacing();
  }
}

}  // namespace client
