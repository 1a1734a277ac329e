#include "text_cache.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "atlas.h"

namespace draw {
namespace {

constexpr int TextureSize = Atlas::PageSize;  // the shader expects the same size as the atlas
constexpr std::size_t EntryCount = 2039;      // a prime
constexpr std::uint64_t MinStableFrames = 8;  // until a text is cached, and between two paintings
constexpr std::uint64_t MinRowFrames = 60;    // before a row is evicted, so that texts do not keep replacing each other

}  // namespace

TextCache::TextCache() : _texture(TextureSize, TextureSize, false), _entries(EntryCount) {
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
}

TextCache::Entry* TextCache::Find(std::uint64_t hash) {
  Entry& entry = _entries[hash % EntryCount];
  if (entry.hash != hash) {
    if (entry.lastFrame + 1 >= _frame) {
      return nullptr;
    }
    entry = {.hash = hash, .firstFrame = _frame};
  }
  entry.lastFrame = _frame;
  return &entry;
}

bool TextCache::HasPicture(const Entry& entry) const {
  return entry.cachedFrame != 0 && entry.cachedFrame != _frame && entry.row >= _firstRow;
}

bool TextCache::ShouldCache(const Entry& entry) const {
  return entry.firstFrame + MinStableFrames <= _frame && _lastPaintFrame + MinStableFrames <= _frame &&
         entry.cachedFrame != _frame;
}

void TextCache::Store(Entry& entry, Point origin) {
  auto quads = std::span(_glyphQuads).subspan(_storedQuadCount);
  if (quads.empty()) {
    return;
  }
  Point begin = quads.front().corners.front().pixel;
  Point end = begin;
  for (const GlyphQuad& quad : quads) {
    const Point& first = quad.corners.front().pixel;
    const Point& last = quad.corners.back().pixel;
    begin = {std::min(begin.x, first.x), std::min(begin.y, first.y)};
    end = {std::max(end.x, last.x), std::max(end.y, last.y)};
  }
  begin = {std::floor(begin.x), std::floor(begin.y)};
  entry.bounds = {begin.x - origin.x, begin.y - origin.y, std::ceil(end.x - begin.x), std::ceil(end.y - begin.y)};
  if (!Allocate(entry)) {
    entry.firstFrame = _frame;  // try again later
    _glyphQuads.resize(_storedQuadCount);
    return;
  }
  for (GlyphQuad& quad : quads) {
    for (Painter::Corner& corner : quad.corners) {
      corner.pixel = corner.pixel - begin + entry.texturePosition;
    }
  }
  _storedQuadCount = _glyphQuads.size();
  entry.cachedFrame = _frame;
}

bool TextCache::Allocate(Entry& entry) {
  int width = static_cast<int>(entry.bounds.width);
  int height = static_cast<int>(entry.bounds.height);
  if (width > TextureSize || height > TextureSize) {
    return false;
  }
  auto fits = [&](const Row& row) {
    return row.usedWidth + width <= TextureSize && height <= row.height && row.height <= height + height / 2;
  };
  auto row = std::ranges::find_if(_rows, fits);
  if (row == _rows.end()) {
    if (!AddRow(height)) {
      return false;
    }
    row = std::prev(_rows.end());
  }
  entry.row = _firstRow + static_cast<std::uint64_t>(row - _rows.begin());
  entry.texturePosition = {static_cast<float>(row->usedWidth), static_cast<float>(row->begin % TextureSize)};
  row->usedWidth += width;
  row->lastFrame = _frame;
  return true;
}

bool TextCache::AddRow(int height) {
  std::uint64_t begin = _rows.empty() ? 0 : _rows.back().End();
  if (begin % TextureSize + static_cast<std::uint64_t>(height) > TextureSize) {
    begin += TextureSize - begin % TextureSize;
  }
  Row row{begin, _frame, height};
  while (!_rows.empty() && _rows.front().begin + TextureSize < row.End()) {
    // Texts that were added in this frame still have to be painted there.
    if (_rows.front().firstFrame + MinRowFrames > _frame || _rows.front().lastFrame == _frame) {
      return false;
    }
    _rows.pop_front();
    ++_firstRow;
  }
  _rows.push_back(row);
  return true;
}

void TextCache::End(Painter& painter, GLuint atlas, bool areGlyphsValid) {
  if (!_glyphQuads.empty()) {
    if (areGlyphsValid) {
      Paint(painter, atlas);
    } else {
      _firstRow += _rows.size();
      _rows.clear();
    }
    _glyphQuads.clear();
    _storedQuadCount = 0;
    _lastPaintFrame = _frame;
  }
  ++_frame;
}

void TextCache::Paint(Painter& painter, GLuint atlas) {
  Painter::RenderTarget previousTarget = painter.GetTarget();
  painter.SetTextTexture(0);
  painter.SetTarget({_texture.Framebuffer(), TextureSize, TextureSize, true});
  for (const Row& row : _rows) {
    if (row.firstFrame == _frame) {
      painter.ClearRect({0, static_cast<float>(row.begin % TextureSize), TextureSize, static_cast<float>(row.height)});
    }
  }
  for (const GlyphQuad& quad : _glyphQuads) {
    if (painter.IsFull()) {
      painter.Flush(atlas);
    }
    painter.AddQuad(quad.shape, quad.corners, 0);
  }
  painter.Flush(atlas);
  painter.SetTarget(previousTarget);
}

}  // namespace draw
