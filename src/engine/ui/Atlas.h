#pragma once
#include "engine/render/Sheet.h"
#include "engine/ui/Font.h"
#include "engine/ui/Sprite.h"
#include <unordered_map>

namespace tarnwick
{

/// One texture that holds all letters and sprites in use, so that a whole interface is drawn in a few calls. Each is
/// painted when it is first needed, at the size it is shown in. When the texture is full, the most recently used
/// pictures are kept and the others are dropped.
class Atlas
{
public:
    Atlas();
    /// In each direction, in pixels. A larger picture would leave no room for the others, or would never fit.
    static constexpr int LargestPicture = 1000;

    struct Region
    {
        Rect Uv;
        int Width = 0, Height = 0;
        /// For letters: the offset from the pen to the upper left corner, in pixels, y up.
        int Left = 0, Top = 0;
        /// The drawing round in which it was last requested.
        int64_t Seen = 0;
    };
    const Region& White() const { return _white; }
    const Region& Letter(const std::shared_ptr<Font>& font, const Font::Letter& letter, float pixels, float outline);
    /// May return a picture of roughly the requested size while the size keeps changing (`isSteady` is false), or after
    /// much has already been painted in this round.
    const Region& Picture(const std::shared_ptr<Sprite>& sprite, int width, int height, bool isSteady);

    const std::shared_ptr<Texture>& Page() const { return _page; }
    /// Ends a drawing round. Returns false if pictures have moved within the texture; everything must then be drawn
    /// again.
    bool Finish();

private:
    struct Shelf
    {
        int Y, Height, X;
    };
    /// Empties the texture, except for the white area.
    void begin(int down);
    Region add(int width, int height, const Colour32* pixels);
    void makeRoom();

    std::vector<Shelf> _shelves;
    int _bottom = 0;
    /// Rows from here on have never been written.
    int _fresh = 0;
    bool _isFull = false, _hasMoved = false;
    int64_t _round = 1, _madeRoomAt;
    int _painted = 0;
    Region _white;
    std::shared_ptr<Sheet> _sheet;
    std::shared_ptr<Texture> _page;
    std::unordered_map<uint64_t, Region> _letters;
    std::unordered_map<const Font*, std::pair<uint64_t, std::shared_ptr<Font>>> _fonts;
    struct Drawn
    {
        int Width, Height;
        Region At;
    };
    std::unordered_map<const Sprite*, std::pair<std::shared_ptr<Sprite>, std::vector<Drawn>>> _sprites;
};

} // namespace tarnwick
