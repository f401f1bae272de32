/*
 * Reads text recipes and turns them into a Model. RecipeReader goes through a file line by line,
 * splits a line into words, and lets the instruction take its words one after another from a
 * shared cursor; whatever is left over is an error. Shapes and paint go to the current part, which
 * `part`, `joint` and `into` select. ReadRecipe then settles overlaps between parts, joins loose
 * pieces and colours the insides, which has to wait until the parts are complete.
 */
#include "tools/voxels/Recipe.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/describe/Node.h"
#include <filesystem>

namespace tarnwick
{

namespace
{
// One reader serves a recipe and whatever it includes. Parts, colours and the current part carry
// over between files, while the file name, lines and line number are saved and restored by Read.
class RecipeReader
{
public:
    RecipeReader(std::string folder, Model& model) : _folder(std::move(folder)), _model(model) {}
    void Read(const std::string& path);

private:
    [[noreturn]] void fail(const std::string& what) const { throw DataError(_file, _line, what); }
    std::string word()
    {
        if (_at >= _words.size())
            fail("a word is missing at the end of the line");
        return _words[_at++];
    }
    // Takes the word only if it matches, so optional words can be tried without losing what
    // follows.
    bool next(std::string_view word)
    {
        const bool is = _at < _words.size() && _words[_at] == word;
        _at += is;
        return is;
    }
    float number();
    // Cuts off the fraction towards zero: 2.9 becomes 2 and -2.9 becomes -2.
    int whole() { return static_cast<int>(number()); }
    Part& part()
    {
        if (_model.Parts.empty())
            fail("the first instruction must begin a part");
        return _model.Parts[_current];
    }
    Canvas& canvas() { return part().Voxels; }
    std::pair<int, int> range(int axis);
    CubelithBox box();
    Colour32 colour();
    // `none` yields an empty colour, with which the shapes remove voxels instead of filling them.
    std::optional<Colour32> colourOrNone() { return next("none") ? std::nullopt : std::optional(colour()); }
    int axis();
    Canvas::View view();
    void instruction();
    void defineColour();
    void picture(bool isSlab);
    void twins();

    std::string _folder;
    Model& _model;
    // An index, since references into the list become invalid when it grows.
    size_t _current = 0; // index into its parts
    std::map<std::string, Colour32> _colours;
    std::map<char, Colour32> _letters;

    std::vector<std::string> _reading; // the open recipes, each included by the one before
    std::string _file;
    std::vector<std::string> _lines;
    // Counts the lines already taken. While an instruction runs, it is therefore the line's number
    // counted from 1, as errors report it, and the index of the line that follows.
    int _line = 0;
    std::vector<std::string> _words;
    size_t _at = 0;
};

void RecipeReader::Read(const std::string& path)
{
    // Checked before anything is replaced, so the error names the file and line of the `use`
    // instruction.
    if (std::find(_reading.begin(), _reading.end(), path) != _reading.end())
        fail("'" + path + "' uses itself");
    _reading.push_back(path);
    const std::string file = std::exchange(_file, path);
    const std::string stem = _folder + "/" + path;
    // A `.piece` file wins over a `.voxels` file of the same name. The bake command lists just the
    // latter, so pieces are not baked by themselves.
    const char* ending = std::filesystem::exists(stem + ".piece") ? ".piece" : ".voxels";
    const std::vector<std::string> lines = std::exchange(_lines, Split(Files::ReadText(stem + ending), '\n'));
    const int line = std::exchange(_line, 0);
    while (_line < static_cast<int>(_lines.size()))
    {
        // Drops the comment at the end. The line number moves on before the instruction runs,
        // because picture() takes further lines on its own.
        const std::string& text = _lines[static_cast<size_t>(_line++)];
        _words = SplitAtWhiteSpace(text.substr(0, text.find("//")));
        _at = 0;
        if (_words.empty())
            continue;
        instruction();
        if (_at < _words.size())
            fail("unexpected word '" + _words[_at] + "'");
    }
    // Returns to the place in the including recipe. Its words are not restored, so `use` has to
    // take its path before the call.
    _file = file, _lines = lines, _line = line;
    _words.clear(), _at = 0;
    _reading.pop_back();
}

float RecipeReader::number()
{
    const std::string text = word();
    const std::optional<float> value = ToFloat(text);
    if (!value || std::abs(*value) > 1000)
        fail("'" + text + "' is not a number between -1000 and 1000");
    return *value;
}

std::pair<int, int> RecipeReader::range(int axis)
{
    // Accepts `*`, a single number or two numbers with dots, both ends included: `5` gives 5..5
    // and `-3..3` covers seven voxels. `*` is the extent at this moment, so later shapes do not
    // change it.
    const std::string text = word();
    if (text == "*")
    {
        if (canvas().Voxels.empty())
            fail("'*' means the size of the part so far, but the part is still empty");
        const CubelithBox bounds = canvas().Bounds();
        return {bounds.BottomLeftFront[axis], bounds.TopRightBack[axis]};
    }
    const size_t dots = text.find("..");
    const std::optional<int> low = ToInt(text.substr(0, dots)),
                             high = dots == std::string::npos ? low : ToInt(text.substr(dots + 2));
    if (!low || !high || *low > *high || *low < -500 || *high > 500)
        fail("'" + text + "' is not a range such as -3..3");
    return {*low, *high};
}

CubelithBox RecipeReader::box()
{
    // Separate initialisers run from left to right, which keeps the words in the order x, y, z.
    const auto x = range(0), y = range(1), z = range(2);
    return {x.first, y.first, z.first, x.second, y.second, z.second};
}

Colour32 RecipeReader::colour()
{
    const std::string name = word();
    const auto known = _colours.find(name);
    if (known == _colours.end())
        fail("there is no colour '" + name + "'");
    return known->second;
}

int RecipeReader::axis()
{
    const std::string name = word();
    if (name != "x" && name != "y" && name != "z")
        fail("'" + name + "' is not an axis");
    return name[0] - 'x';
}

Canvas::View RecipeReader::view()
{
    const std::string name = word();
    // The side with high values is seen first if the flag is true. `front` thus looks from high z,
    // as +z is the model's front.
    const std::map<std::string, Canvas::View> views = {{"front", {2, true}}, {"back", {2, false}},
                                                       {"right", {0, true}}, {"left", {0, false}},
                                                       {"above", {1, true}}, {"below", {1, false}}};
    const auto known = views.find(name);
    if (known == views.end())
        fail("there is no view from '" + name + "'");
    return known->second;
}

void RecipeReader::instruction()
{
    const std::string what = word();
    if (what == "use")
        Read(word());
    else if (what == "scale")
        _model.Scale = number();
    else if (what == "colour")
        defineColour();
    else if (what == "part" || what == "joint")
    {
        Part part;
        part.IsJointAlone = what == "joint";
        part.Name = word();
        if (next("on"))
            part.Parent = word();
        if (next("at"))
            part.Joint.X = number(), part.Joint.Y = number(), part.Joint.Z = number();
        // Taken before the part is added, so it is the new part's index.
        _current = _model.Parts.size();
        _model.Parts.push_back(std::move(part));
    }
    else if (what == "into")
    {
        const std::string name = word();
        const auto found = std::ranges::find(_model.Parts, name, &Part::Name);
        if (found == _model.Parts.end())
            fail("there is no part '" + name + "'");
        _current = static_cast<size_t>(found - _model.Parts.begin());
    }
    else if (what == "box")
    {
        // C++ does not fix the order in which arguments are evaluated. Words whose order matters
        // are therefore read into variables first, here and in the instructions below.
        const auto fill = colourOrNone();
        const CubelithBox where = box();
        canvas().Box(where, fill, next("round") ? whole() : 0);
    }
    else if (what == "ball")
    {
        const auto fill = colourOrNone();
        canvas().Ball(box(), fill);
    }
    else if (what == "rod")
    {
        const auto fill = colourOrNone();
        const int along = axis();
        canvas().Rod(box(), fill, along);
    }
    else if (what == "paint")
    {
        const Colour32 with = colour();
        const CubelithBox where = box();
        canvas().Paint(where, with, next("from") ? std::optional(view()) : std::nullopt);
    }
    else if (what == "edges")
    {
        const Colour32 of = colour();
        canvas().Edges(of, colour());
    }
    else if (what == "speckle")
    {
        const Colour32 of = colour(), with = colour();
        const int percent = whole();
        canvas().Speckle(of, with, percent, next("seed") ? static_cast<uint64_t>(whole()) : 1);
    }
    else if (what == "inside")
    {
        const Colour32 with = colour();
        // Just noted down for the whole model. ReadRecipe applies it at the end, so it also
        // reaches parts that begin after this line.
        _model.Filling.push_back({with, _at < _words.size() ? whole() : 100});
    }
    else if (what == "mirror")
        canvas().Mirror(_at < _words.size() ? axis() : 0);
    else if (what == "slab" || what == "picture")
        picture(what == "slab");
    else if (what == "twins")
        twins();
    else
        fail("there is no instruction '" + what + "'");
}

void RecipeReader::defineColour()
{
    const std::string name = word(), letter = word(), hex = word();
    Colour value;
    if (letter.size() != 1 || !Colour::FromHex(hex, value))
        fail("a colour needs a name, a letter and a value such as #5A6478");
    // Stores glow as missing alpha: `glow` alone gives 0 and `glow 0.25` gives 0.75.
    if (next("glow"))
        value.A = 1 - (_at < _words.size() ? number() : 1);
    // Voxels hold the colour itself and not its name, so defining a name again affects later
    // instructions only.
    _colours[name] = _letters[letter[0]] = value.Bytes();
}

// Draws letters onto the part. A slab sets voxels through a range of depth, while a picture
// recolours or removes the first voxel seen in each column. In both, `.` leaves a place as it is
// and `#` removes the voxel.
void RecipeReader::picture(bool isSlab)
{
    std::pair<int, int> depth;
    Canvas::View from{};
    if (isSlab)
    {
        from.Axis = axis();
        depth = range(from.Axis);
    }
    else
        from = view();
    if (!next("at"))
        fail("'at' and two numbers must give the position of the picture's lower left corner");
    const int left = whole(), bottom = whole();
    // The picture's rows are indented further than the instruction.
    auto indent = [&](int line) { return _lines[static_cast<size_t>(line)].find_first_not_of(' '); };
    // The line number has already moved on, so the instruction itself is one line back.
    const size_t own = indent(_line - 1);
    std::vector<std::string> rows;
    // A blank line has no first character and yields npos, which is larger than any indent. The
    // last test is what makes it end the picture.
    while (_line < static_cast<int>(_lines.size()) && indent(_line) > own && indent(_line) != std::string::npos)
        rows.push_back(Trim(_lines[static_cast<size_t>(_line++)]));

    // Taken once, before `#` can remove voxels, because Bounds() needs at least one. The part can
    // only shrink here, so the box stays large enough.
    const CubelithBox bounds = canvas().Voxels.empty() ? CubelithBox() : canvas().Bounds();
    for (size_t row = 0; row < rows.size(); ++row)
        for (size_t column = 0; column < rows[row].size(); ++column)
        {
            const char letter = rows[row][column];
            if (letter == '.')
                continue;
            std::optional<Colour32> with;
            if (letter != '#')
            {
                const auto known = _letters.find(letter);
                if (known == _letters.end())
                    fail(std::string("no colour has the letter '") + letter + "'");
                with = known->second;
            }
            // The last row lies at `bottom`: with three rows and bottom 10, the first is at 12.
            // Trim has removed the indent, so column 0 is the row's first letter.
            const int across = left + static_cast<int>(column), up = bottom + static_cast<int>(rows.size() - 1 - row);
            // Columns run towards +x, or +z when looking along x. This is the same from either
            // side, so a picture is not flipped for `back` or `left`.
            CubelithPoint at = from.Axis == 0   ? CubelithPoint(0, up, across)
                               : from.Axis == 1 ? CubelithPoint(across, 0, up)
                                                : CubelithPoint(across, up, 0);
            if (isSlab)
                for (at[from.Axis] = depth.first; at[from.Axis] <= depth.second; ++at[from.Axis])
                    canvas().Set(at, with);
            else if (const auto seen =
                         canvas().FirstSeen(from, bounds, at[(from.Axis + 1) % 3], at[(from.Axis + 2) % 3]))
                canvas().Set(*seen, with);
        }
}

// Copies parts whose names end with the first word to the other side. With `Left` and `Right`,
// `HandLeft` on `ArmLeft` becomes `HandRight` on `ArmRight`, while a parent such as `Body` keeps
// its name. The joint is a point and changes sign, while voxels are cells and go through Mirrored.
void RecipeReader::twins()
{
    const std::string own = word(), other = word();
    auto twinOf = [&](const std::string& name)
    { return name.ends_with(own) ? name.substr(0, name.size() - own.size()) + other : name; };
    // Fixed beforehand, so the new twins are not visited themselves.
    const size_t count = _model.Parts.size();
    for (size_t i = 0; i < count; ++i)
    {
        // Valid until push_back grows the list. The twin is built completely before that happens.
        const Part& part = _model.Parts[i];
        if (part.Name.ends_with(own))
            _model.Parts.push_back({twinOf(part.Name),
                                    twinOf(part.Parent),
                                    {-part.Joint.X, part.Joint.Y, part.Joint.Z},
                                    part.Voxels.Mirrored(0),
                                    part.IsJointAlone});
    }
}
} // namespace

Model ReadRecipe(const std::string& folder, const std::string& path)
{
    Model model;
    // Keeps what follows the last slash. Without one, npos + 1 is 0 and the whole path is the
    // name.
    model.Name = path.substr(path.rfind('/') + 1);
    RecipeReader(folder, model).Read(path);
    uint64_t seed = 0;
    Canvas taken; // where parts overlap, the earlier one keeps the voxel
    for (Part& part : model.Parts)
    {
        // Comes before joining, because losing voxels to an earlier part can split this one into
        // pieces.
        std::erase_if(part.Voxels.Voxels, [&](const auto& voxel) { return taken.Has(voxel.first); });
        // Struts avoid earlier parts but not later ones. Since they are added to `taken` below, a
        // later part gives way to them.
        if (model.Parts.size() > 1)
            part.Voxels.JoinUp(taken);
        taken.Voxels.insert(part.Voxels.Voxels.begin(), part.Voxels.Voxels.end());
        // Runs after joining, so struts count as cover. The seed grows with each part and filling,
        // which gives them different patterns that stay the same from run to run.
        for (const auto& [colour, percent] : model.Filling)
            part.Voxels.PaintInside(colour, percent, ++seed);
    }
    return model;
}

} // namespace tarnwick
