#include "shrink_to_fit_row.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/graphics.h"

namespace client {

namespace {

/// Returns the width that a child takes up if it gets at most `availableWidth`. Truncated text can be narrower than
/// that, because it ends after a whole letter.
float ComputeTruncatedWidth(Node& child, float availableWidth) {
  if (child.PreferredSize(Width) <= availableWidth) {
    return child.PreferredSize(Width);
  }
  auto* text = child.Find<Text>();
  return text ? std::min(std::ceil(text->MeasureWidth(availableWidth)), availableWidth) : availableWidth;
}

/// Returns the maximum width per child that lets all children fit into the row.
float FindWidthLimitPerChild(std::vector<Node*> children, float rowWidth, float spacing) {
  std::ranges::sort(children, {}, [](Node* child) { return child->PreferredSize(Width); });
  float remainingWidth = rowWidth + spacing;  // because each child takes its width and one spacing
  float widthLimit = rowWidth;
  std::size_t remainingCount = children.size();
  for (Node* child : children) {  // narrow children leave more than an equal share for the others
    float equalShare = remainingWidth / static_cast<float>(remainingCount);
    widthLimit = equalShare - spacing;
    float usedWidth = std::min(child->PreferredSize(Width), widthLimit);
    remainingWidth -= usedWidth + spacing;
    --remainingCount;
  }
  return widthLimit;
}

}  // namespace

void ShrinkToFitRow::Arrange(Axis axis) {
  if (axis != Width) {
    return Row::Arrange(axis);
  }
  std::vector<Node*> children;
  std::ranges::copy_if(GetNode().Children(), std::back_inserter(children), &Node::IsActive);
  float maxWidth = FindWidthLimitPerChild(children, GetNode().Size(Width), Spacing());
  float start = 0;
  float unusedWidth = 0;  // width that the last truncated child did not need
  for (Node* child : children) {
    float width = child->PreferredSize(Width);
    if (width > maxWidth) {
      float availableWidth = maxWidth + unusedWidth;
      width = ComputeTruncatedWidth(*child, availableWidth);
      unusedWidth = availableWidth - width;
    }
    child->SetBounds(Width, start, width);
    start += width + Spacing();
  }
}

}  // namespace client
