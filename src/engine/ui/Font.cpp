#include "engine/ui/Font.h"
#include "engine/base/Files.h"
#include "engine/world/App.h"
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H
#include <algorithm>
#include <unordered_map>

namespace tarnwick
{

struct Font::Faces
{
    FT_Library Library = nullptr;
    std::vector<FT_Face> All;
    FT_Stroker Stroker = nullptr;
    std::unordered_map<char32_t, Letter> Letters;
    float Size = 0;

    Faces() { FT_Init_FreeType(&Library); }
    ~Faces()
    {
        if (Stroker)
            FT_Stroker_Done(Stroker);
        for (FT_Face face : All)
            FT_Done_Face(face);
        FT_Done_FreeType(Library);
    }
};

namespace
{
struct FontFile
{
    std::vector<std::string> Files;
    static void Describe(TypeOf<FontFile>& type) { type.Field("Files", &FontFile::Files); }
};

/// Marks that join or change other letters, or turn the direction of writing.
bool isInvisible(char32_t character)
{
    constexpr std::pair<char32_t, char32_t> marks[] = {{0, 0x1F},        {0x200B, 0x200F}, {0x202A, 0x202E},
                                                       {0x2060, 0x206F}, {0xFE00, 0xFE0F}, {0xE0000, 0xE0FFF}};
    return std::ranges::any_of(marks, [&](const auto& range)
                               { return character >= range.first && character <= range.second; });
}

float share(FT_Face face, FT_Pos length) { return static_cast<float>(length) / static_cast<float>(face->units_per_EM); }
} // namespace

std::shared_ptr<Font> Font::Load(App& app, const std::filesystem::path& file)
{
    FontFile wanted;
    ReadRecord(app.Types, Files::ReadText(file.string()), wanted, {}, file.string());
    std::vector<std::filesystem::path> files;
    for (const std::string& name : wanted.Files)
    {
        files.push_back(app.Resources.FileOf("ui/fonts/" + name));
        if (files.back().empty())
            app.Log.Warning("The font file " + name + " is missing.");
    }
    return std::make_shared<Font>(files);
}

Font::Font(const std::vector<std::filesystem::path>& files) : _faces(std::make_unique<Faces>())
{
    for (const std::filesystem::path& file : files)
    {
        FT_Face face;
        if (file.empty() || FT_New_Face(_faces->Library, file.string().c_str(), 0, &face) != 0)
            continue;
        if (!FT_IS_SCALABLE(face))
        {
            FT_Done_Face(face);
            continue;
        }
        if (_faces->All.empty())
            _ascent = share(face, face->ascender), _descent = -share(face, face->descender);
        _faces->All.push_back(face);
    }
}

Font::~Font() = default;

const Font::Letter& Font::Find(char32_t character) const
{
    auto [known, isNew] = _faces->Letters.try_emplace(character);
    Letter& letter = known->second;
    if (!isNew || isInvisible(character))
        return letter;
    for (char32_t shown : {character, Unknown})
        for (size_t i = 0; i < _faces->All.size() && letter.Glyph == 0; ++i)
        {
            letter.Glyph = FT_Get_Char_Index(_faces->All[i], shown);
            letter.File = static_cast<uint8_t>(i);
        }
    if (letter.Glyph == 0)
        return letter;
    FT_Face face = _faces->All[letter.File];
    if (FT_Load_Glyph(face, letter.Glyph, FT_LOAD_NO_SCALE) == 0)
        letter.Advance = share(face, face->glyph->metrics.horiAdvance);
    return letter;
}

float Font::Kerning(const Letter& left, const Letter& right) const
{
    if (left.File != right.File || _faces->All.empty() || !FT_HAS_KERNING(_faces->All[left.File]))
        return 0;
    FT_Vector way;
    FT_Face face = _faces->All[left.File];
    return FT_Get_Kerning(face, left.Glyph, right.Glyph, FT_KERNING_UNSCALED, &way) == 0 ? share(face, way.x) : 0;
}

Font::Picture Font::Paint(const Letter& letter, float pixels, float outline) const
{
    Picture picture;
    if (letter.Glyph == 0)
        return picture;
    FT_Face face = _faces->All[letter.File];
    FT_Set_Char_Size(face, 0, static_cast<FT_F26Dot6>(pixels * 64), 72, 72);
    // Letters are aligned to pixel rows, but not to columns: they are sharp and keep their measured width.
    FT_Glyph glyph;
    if (FT_Load_Glyph(face, letter.Glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0 ||
        FT_Get_Glyph(face->glyph, &glyph) != 0)
        return picture;
    if (outline > 0)
    {
        if (!_faces->Stroker)
            FT_Stroker_New(_faces->Library, &_faces->Stroker);
        FT_Stroker_Set(_faces->Stroker, static_cast<FT_Fixed>(outline * 64), FT_STROKER_LINECAP_ROUND,
                       FT_STROKER_LINEJOIN_ROUND, 0);
        constexpr FT_Bool isInside = false, replacesGlyph = true;
        FT_Glyph_StrokeBorder(&glyph, _faces->Stroker, isInside, replacesGlyph);
    }
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0)
    {
        auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        const FT_Bitmap& bitmap = drawn->bitmap;
        picture.Width = static_cast<int>(bitmap.width), picture.Height = static_cast<int>(bitmap.rows);
        picture.Left = drawn->left, picture.Top = drawn->top;
        picture.Cover.resize(bitmap.width * bitmap.rows);
        for (unsigned row = 0; row < bitmap.rows; ++row)
            std::copy_n(bitmap.buffer + static_cast<int>(row) * bitmap.pitch, bitmap.width,
                        picture.Cover.begin() + row * bitmap.width);
    }
    FT_Done_Glyph(glyph);
    return picture;
}

} // namespace tarnwick
