#include "shrink_to_fit_row.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/graphics.h"

namespace client {

namespace {

/// Shortened text can be narrower than `maxWidth`, because it loses whole letters.
float WidthOf(Node& child, float maxWidth) {
  float width = child.PreferredSize(Width);
  if (width <= maxWidth) {
    return width;
  }
  auto* text = child.Find<Text>();
  return text ? std::min(std::ceil(text->MeasureWidth(maxWidth)), maxWidth) : maxWidth;
}

}  // namespace

void ShrinkToFitRow::Arrange(Axis axis) {
  if (axis != Width) {
    return Row::Arrange(axis);
  }
  std::vector<Node*> children;
  std::ranges::copy_if(GetNode().Children(), std::back_inserter(children), &Node::IsActive);
  std::vector<Node*> childrenByWidth = children;
  std::ranges::sort(childrenByWidth, {}, [](Node* child) { return child->PreferredSize(Width); });
  float remainingWidth = GetNode().Size(Width) + Spacing();
  float maxWidth = remainingWidth;
  for (std::size_t i = 0; i < childrenByWidth.size(); ++i) {
    maxWidth = remainingWidth / static_cast<float>(childrenByWidth.size() - i) - Spacing();
    remainingWidth -= std::min(childrenByWidth[i]->PreferredSize(Width), maxWidth) + Spacing();
  }
  float start = 0;
  float spareWidth = 0;  // left over by a shortened child for the next one
  for (Node* child : children) {
    bool isTooWide = child->PreferredSize(Width) > maxWidth;
    float width = WidthOf(*child, isTooWide ? maxWidth + spareWidth : maxWidth);
    spareWidth = isTooWide ? maxWidth + spareWidth - width : spareWidth;
    child->SetBounds(Width, start, width);
    start += width + Spacing();
  }
}

}  // namespace client
