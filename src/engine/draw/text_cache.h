#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "atlas.h"
#include "painter.h"
#include "texture.h"

namespace draw {

/// Caches text as pictures once it has stayed the same for a few frames, because a picture is much cheaper to draw
/// than its letters. The pictures are arranged in rows on one texture. When it is full, the oldest rows are evicted.
class TextCache {
 public:
  struct Entry {
    std::uint64_t hash = 0;
    std::uint64_t stableSinceFrame = 0;
    std::uint64_t lastFrame = 0;
    std::uint64_t cachedFrame = 0;  // frame in which the picture was added, or 0
    std::uint64_t row = 0;          // number of the row with the picture
    Rect bounds;                    // of the picture, in whole pixels relative to the origin of the transform
    Point texturePosition;          // position on the texture
  };

  TextCache();

  /// Binds the texture again, because Paint unbinds it, and other renderers bind their own.
  void BeginFrame(Painter& painter) { painter.SetTextTexture(_texture.Id()); }

  /// Returns the entry for text with this hash, or null if other visible text occupies its slot.
  Entry* FindOrAdd(std::uint64_t hash);

  bool HasPicture(const Entry& entry) const;

  /// Returns true if the text should be cached in this frame. In that case, call AddGlyphQuad for each of its letters,
  /// then Store.
  bool ShouldCache(const Entry& entry) const;
  void AddGlyphQuad(const Painter::Shape& shape, const Painter::Corners& corners) {
    _glyphQuads.push_back({shape, corners});
  }
  void Store(Entry& entry, Point transformOrigin);

  /// Paints the text that was stored during the frame, so that it can be used from the next frame on. If the atlas has
  /// evicted some of its letters, clears the cache instead.
  void EndFrame(Painter& painter, GLuint atlas, bool hasEvictedGlyphs);

 private:
  static constexpr int TextureSize = Atlas::PageSize;  // the shader expects the same size as the atlas

  struct GlyphQuad {
    Painter::Shape shape;
    Painter::Corners corners;
  };

  struct Row {
    std::uint64_t unwrappedY;  // like Y(), but keeps growing when the texture is filled again from the top
    std::uint64_t firstFrame;  // in which the row was added
    int height;
    int usedWidth = 0;
    std::uint64_t lastUpdateFrame = 0;  // in which text was last added

    std::uint64_t UnwrappedBottom() const { return unwrappedY + static_cast<std::uint64_t>(height); }
    int Y() const { return static_cast<int>(unwrappedY % TextureSize); }
  };

  bool Allocate(Entry& entry);
  bool AddRow(int height);
  void EvictAllRows();
  void Paint(Painter& painter, GLuint atlas);

  Texture _texture;
  std::vector<Entry> _entries;         // indexed by the hash, without collision handling
  std::uint64_t _frame = 2;            // so that empty entries do not seem to be from the last frame
  std::uint64_t _lastUpdateFrame = 0;  // in which text was last added, or the cache cleared
  std::deque<Row> _rows;
  std::uint64_t _firstRow = 0;  // number of the front row, which grows with each eviction
  std::vector<GlyphQuad> _glyphQuads;
  std::size_t _storedQuadCount = 0;  // those at the start of `_glyphQuads` that belong to stored text
};

}  // namespace draw
