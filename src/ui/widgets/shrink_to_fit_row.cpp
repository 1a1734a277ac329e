#include "shrink_to_fit_row.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/graphics.h"

namespace client {

namespace {

/// Returns the width of a child that is too wide. Shortened text can need less than `availableWidth`, because it loses
/// whole letters.
float ComputeShortenedWidth(Node& child, float availableWidth) {
  if (child.PreferredSize(Width) <= availableWidth) {
    return child.PreferredSize(Width);
  }
  auto* text = child.Find<Text>();
  return text ? std::min(std::ceil(text->MeasureWidth(availableWidth)), availableWidth) : availableWidth;
}

/// Returns the width to which the longest children must be shortened, so that all of them fit into the row.
float FindMaxWidth(std::vector<Node*> children, float rowWidth, float spacing) {
  std::ranges::sort(children, {}, [](Node* child) { return child->PreferredSize(Width); });
  float remainingWidth = rowWidth + spacing;  // because each child takes its width and one spacing
  float maxWidth = rowWidth;
  std::size_t remainingCount = children.size();
  for (Node* child : children) {  // those that need less than an equal share leave more for the others
    float equalShare = remainingWidth / static_cast<float>(remainingCount);
    maxWidth = equalShare - spacing;
    remainingWidth -= std::min(child->PreferredSize(Width), maxWidth) + spacing;
    --remainingCount;
  }
  return maxWidth;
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
  float unusedWidth = 0;  // left over by a shortened child for the next one
  for (Node* child : children) {
    float width = child->PreferredSize(Width);
    if (width > maxWidth) {
      float availableWidth = maxWidth + unusedWidth;
      width = ComputeShortenedWidth(*child, availableWidth);
      unusedWidth = availableWidth - width;
    }
    child->SetBounds(Width, start, width);
    start += width + Spacing();
  }
}

}  // namespace client
