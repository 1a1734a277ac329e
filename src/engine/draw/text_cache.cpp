#include "text_cache.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace draw {
namespace {

constexpr std::size_t EntryCount = 2039;      // a prime
constexpr std::uint64_t MinStableFrames = 8;  // before text is cached, and between two updates of the cache
constexpr std::uint64_t MinRowFrames = 60;  // before a row is evicted, so that entries do not keep replacing each other

}  // namespace

TextCache::TextCache() : _texture(TextureSize, TextureSize), _entries(EntryCount) {
  // The new texture is still bound. Its pictures are never scaled.
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
}

TextCache::Entry* TextCache::FindOrAdd(std::uint64_t hash) {
  Entry& entry = _entries[hash % EntryCount];
  if (entry.hash != hash) {
    bool isOtherTextVisible = entry.lastFrame + 1 >= _frame;
    if (isOtherTextVisible) {
      return nullptr;
    }
    entry = {.hash = hash, .stableSinceFrame = _frame};
  }
  entry.lastFrame = _frame;
  return &entry;
}

bool TextCache::HasPicture(const Entry& entry) const {
  bool isPainted = entry.cachedFrame != 0 && entry.cachedFrame != _frame;  // pictures are painted after the frame
  bool isEvicted = entry.row < _firstRow;
  return isPainted && !isEvicted;
}

bool TextCache::ShouldCache(const Entry& entry) const {
  bool isStable = entry.stableSinceFrame + MinStableFrames <= _frame;
  bool canUpdate = _lastUpdateFrame + MinStableFrames <= _frame;
  bool isAlreadyCached = entry.cachedFrame == _frame;
  return isStable && canUpdate && !isAlreadyCached;
}

void TextCache::Store(Entry& entry, Point transformOrigin) {
  auto newQuads = std::span(_glyphQuads).subspan(_storedQuadCount);
  if (newQuads.empty()) {
    return;
  }
  Point begin = newQuads.front().corners.front().pixel;
  Point end = begin;
  for (const GlyphQuad& quad : newQuads) {
    const Point& topLeft = quad.corners.front().pixel;
    const Point& bottomRight = quad.corners.back().pixel;
    begin = {std::min(begin.x, topLeft.x), std::min(begin.y, topLeft.y)};
    end = {std::max(end.x, bottomRight.x), std::max(end.y, bottomRight.y)};
  }
  begin = {std::floor(begin.x), std::floor(begin.y)};
  entry.bounds = {begin.x - transformOrigin.x, begin.y - transformOrigin.y, std::ceil(end.x - begin.x),
                  std::ceil(end.y - begin.y)};
  if (!Allocate(entry)) {
    entry.stableSinceFrame = _frame;  // so that the next attempt is not made at once
    _glyphQuads.resize(_storedQuadCount);
    return;
  }
  for (GlyphQuad& quad : newQuads) {
    for (Painter::Corner& corner : quad.corners) {
      corner.pixel = corner.pixel - begin + entry.texturePosition;
    }
  }
  _storedQuadCount = _glyphQuads.size();
  entry.cachedFrame = _frame;
}

/// Finds space for a picture as large as `entry.bounds`. Returns false if there is none.
bool TextCache::Allocate(Entry& entry) {
  int width = static_cast<int>(entry.bounds.width);
  int height = static_cast<int>(entry.bounds.height);
  if (width > TextureSize || height > TextureSize) {
    return false;
  }
  auto isSuitable = [&](const Row& row) {
    int maxRowHeight = height + height / 2;  // a taller row would waste too much space
    return row.usedWidth + width <= TextureSize && row.height >= height && row.height <= maxRowHeight;
  };
  auto row = std::ranges::find_if(_rows, isSuitable);
  if (row == _rows.end()) {
    if (!AddRow(height)) {
      return false;
    }
    row = std::prev(_rows.end());
  }
  entry.row = _firstRow + static_cast<std::uint64_t>(row - _rows.begin());
  entry.texturePosition = {static_cast<float>(row->usedWidth), static_cast<float>(row->Y())};
  row->usedWidth += width;
  row->lastUpdateFrame = _frame;
  return true;
}

/// Adds a row below the last one, or at the top if there is no space below. Evicts the rows that the new one overlaps.
/// Returns false if one of them is still needed.
bool TextCache::AddRow(int height) {
  std::uint64_t unwrappedY = _rows.empty() ? 0 : _rows.back().UnwrappedBottom();
  Row newRow{.unwrappedY = unwrappedY, .firstFrame = _frame, .height = height};
  bool fitsBelowLastRow = newRow.Y() + height <= TextureSize;
  if (!fitsBelowLastRow) {
    int unusedHeight = TextureSize - newRow.Y();
    newRow.unwrappedY += static_cast<std::uint64_t>(unusedHeight);
  }
  auto overlapsNewRow = [&](const Row& row) { return row.unwrappedY + TextureSize < newRow.UnwrappedBottom(); };
  while (!_rows.empty() && overlapsNewRow(_rows.front())) {
    const Row& oldestRow = _rows.front();
    bool isRecent = oldestRow.firstFrame + MinRowFrames > _frame;
    bool hasUnpaintedText = oldestRow.lastUpdateFrame == _frame;
    if (isRecent || hasUnpaintedText) {
      return false;
    }
    _rows.pop_front();
    ++_firstRow;
  }
  _rows.push_back(newRow);
  return true;
}

void TextCache::EvictAllRows() {
  _firstRow += _rows.size();
  _rows.clear();
}

void TextCache::EndFrame(Painter& painter, GLuint atlas, bool hasEvictedGlyphs) {
  if (!_glyphQuads.empty()) {
    if (hasEvictedGlyphs) {
      EvictAllRows();  // the new text may need the evicted letters, so forget it instead of painting it
    } else {
      Paint(painter, atlas);
    }
    _glyphQuads.clear();
    _storedQuadCount = 0;
    _lastUpdateFrame = _frame;
  }
  ++_frame;
}

/// Paints the text that was stored in this frame.
void TextCache::Paint(Painter& painter, GLuint atlas) {
  Painter::RenderTarget previousTarget = painter.GetTarget();
  constexpr GLuint NoTexture = 0;
  painter.SetTextTexture(NoTexture);  // a texture can't be read while it is painted on; BeginFrame binds it again
  painter.SetTarget(
      {.framebuffer = _texture.Framebuffer(), .width = TextureSize, .height = TextureSize, .hasTopRowFirst = true});
  for (const Row& row : _rows) {
    if (row.firstFrame == _frame) {
      painter.ClearRect({0, static_cast<float>(row.Y()), TextureSize, static_cast<float>(row.height)});
    }
  }
  for (const GlyphQuad& quad : _glyphQuads) {
    if (painter.IsFull()) {
      painter.Flush(atlas);
    }
    painter.AddQuad(quad.shape, quad.corners);
  }
  painter.Flush(atlas);
  painter.SetTarget(previousTarget);
}

}  // namespace draw
