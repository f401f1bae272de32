#pragma once
#include "engine/render/Sheet.h"
#include "engine/ui/Font.h"
#include "engine/ui/Sprite.h"
#include <unordered_map>

namespace tarnwick
{

/// One texture for all letters and recipes in use, so that a whole interface is drawn in a few calls. Each is drawn
/// when it is first needed, at the size it is seen in. When all is full, what was seen last stays, and the rest makes
/// room.
class Atlas
{
public:
    Atlas();
    /// In each direction; larger ones would leave no room for the rest, or never fit.
    static constexpr int LargestPicture = 1000;

    struct Region
    {
        Rect Uv;
        int Width = 0, Height = 0;
        /// Of letters: the upper left corner from the pen, in pixels, y up.
        int Left = 0, Top = 0;
        /// The round of drawing in which it was last asked for.
        int64_t Seen = 0;
    };
    const Region& White() const { return _white; }
    const Region& Letter(const std::shared_ptr<Font>& font, const Font::Letter& letter, float pixels, float outline);
    /// In about that size while it changes, or while much else has to be painted.
    const Region& Picture(const std::shared_ptr<Sprite>& sprite, int width, int height, bool isSteady);

    const std::shared_ptr<Texture>& Page() const { return _page; }
    /// Ends a round of drawing. False when things have changed their place: everything must be drawn once more.
    bool Finish();

private:
    struct Shelf
    {
        int Y, Height, X;
    };
    /// Empty again, but for the white.
    void begin(int down);
    Region add(int width, int height, const Colour32* pixels);
    void makeRoom();

    std::vector<Shelf> _shelves;
    int _bottom = 0;
    /// Rows from there on have never been written.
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
