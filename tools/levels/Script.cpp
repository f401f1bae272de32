#include "tools/levels/Script.h"
#include "engine/base/Maths.h"
#include "engine/base/Text.h"
#include "engine/describe/Node.h"

namespace tarnwick
{

namespace
{
/// Splits at `isSeparator`, but not inside quotes or parentheses. Stops at a comment.
template <class IsSeparator>
std::vector<std::string> piecesOf(std::string_view text, IsSeparator isSeparator)
{
    std::vector<std::string> pieces(1);
    int depth = 0;
    bool isQuoted = false;
    for (size_t i = 0; i < text.size() && (isQuoted || text.substr(i, 2) != "//"); ++i)
    {
        const char letter = text[i];
        isQuoted ^= letter == '"';
        if (!isQuoted)
            depth += (letter == '(') - (letter == ')');
        if (isQuoted || depth > 0 || !isSeparator(letter))
            pieces.back() += letter;
        else
            pieces.emplace_back();
    }
    if (isQuoted || depth != 0)
        throw std::invalid_argument(isQuoted ? "a quote is not closed" : "its parentheses do not match");
    std::erase(pieces, "");
    return pieces;
}

class Calculator
{
public:
    Calculator(std::string_view text, const RecipeNames& names, Random& chance)
        : _text(text), _names(names), _chance(chance)
    {
    }
    double Whole()
    {
        const double value = comparison();
        if (!next("") || _at < _text.size() || !std::isfinite(value))
            fail();
        return value;
    }

private:
    [[noreturn]] void fail() const { throw std::invalid_argument("'" + std::string(_text) + "' is not a number"); }
    bool next(std::string_view sign)
    {
        while (_at < _text.size() && _text[_at] == ' ')
            ++_at;
        const bool is = _text.substr(_at).starts_with(sign);
        _at += is ? sign.size() : 0;
        return is;
    }
    double comparison()
    {
        const double left = sum();
        return next("<=")   ? left <= sum()
               : next(">=") ? left >= sum()
               : next("==") ? left == sum()
               : next("!=") ? left != sum()
               : next("<")  ? left < sum()
               : next(">")  ? left > sum()
                            : left;
    }
    double sum()
    {
        for (double value = product();;)
            if (next("+"))
                value += product();
            else if (next("-"))
                value -= product();
            else
                return value;
    }
    double product()
    {
        for (double value = single();;)
            if (next("*"))
                value *= single();
            else if (next("/"))
                value /= single();
            else if (next("%"))
                value = std::fmod(value, single());
            else
                return value;
    }
    /// Reads up to and including the closing parenthesis.
    std::vector<double> arguments()
    {
        std::vector<double> all;
        do
            all.push_back(comparison());
        while (next(","));
        if (!next(")"))
            fail();
        return all;
    }
    double single()
    {
        if (next("-"))
            return -single();
        const size_t from = _at;
        while (_at < _text.size() &&
               (std::isalnum(static_cast<unsigned char>(_text[_at])) || _text[_at] == '.' || _text[_at] == '_'))
            ++_at;
        const std::string word(_text.substr(from, _at - from));
        if (next("("))
            return function(word, arguments());
        if (word.empty())
            fail();
        const auto named = _names.find(word);
        const std::string& digits = named == _names.end() ? word : named->second;
        char* end = nullptr;
        const double value = std::strtod(digits.c_str(), &end);
        if (*end == 0 && !digits.empty())
            return value;
        std::vector<std::string> known;
        for (const auto& [name, text] : _names)
            known.push_back(name);
        throw std::invalid_argument("'" + digits + "' is not a number" + Suggestion(digits, known));
    }
    double function(const std::string& name, const std::vector<double>& of)
    {
        constexpr double radians = 3.14159265358979323846 / 180;
        const double a = of.front(), b = of.back();
        if (of.size() == 1)
            for (auto [known, value] : {std::pair("", a),
                                        {"sin", std::sin(a * radians)},
                                        {"cos", std::cos(a * radians)},
                                        {"abs", std::abs(a)},
                                        {"floor", std::floor(a)},
                                        {"sqrt", std::sqrt(a)}})
                if (name == known)
                    return value;
        if (of.size() == 2 && (name == "min" || name == "max"))
            return name == "min" ? std::min(a, b) : std::max(a, b);
        if (of.size() == 2 && name == "random")
            return a + (b - a) * _chance.Int(0, 1 << 20) / (1 << 20);
        throw std::invalid_argument("there is no '" + name + "' of " + std::to_string(of.size()) + " numbers");
    }

    std::string_view _text;
    size_t _at = 0;
    const RecipeNames& _names;
    Random& _chance;
};

size_t editsBetween(const std::string& a, const std::string& b)
{
    std::vector<size_t> row(b.size() + 1);
    for (size_t j = 0; j < row.size(); ++j)
        row[j] = j;
    for (size_t i = 0; i < a.size(); ++i)
    {
        size_t diagonal = std::exchange(row[0], i + 1);
        for (size_t j = 0; j < b.size(); ++j)
            diagonal = std::exchange(row[j + 1], std::min({row[j] + 1, row[j + 1] + 1, diagonal + (a[i] != b[j])}));
    }
    return row.back();
}
} // namespace

void RecipeLine::Fail(const std::string& what) const { throw DataError(File, Number, what); }

std::vector<RecipeLine> ReadRecipeLines(std::string_view text, const std::string& file)
{
    std::vector<RecipeLine> top;
    std::vector<std::pair<size_t, std::vector<RecipeLine>*>> open{{0, &top}}; // open lines by indentation
    bool goesOn = false;
    int number = 0;
    for (const std::string& row : Split(text, '\n'))
    {
        RecipeLine line{file, ++number};
        try
        {
            line.Words = piecesOf(row, [](char letter) { return letter == ' ' || letter == '\t' || letter == '\r'; });
        }
        catch (const std::invalid_argument& error)
        {
            line.Fail(error.what());
        }
        if (line.Words.empty())
            continue;
        const bool continues = std::exchange(goesOn, line.Words.back() == "\\");
        if (goesOn)
            line.Words.pop_back();
        if (continues)
        {
            std::ranges::move(line.Words, std::back_inserter(open.back().second->back().Words));
            continue;
        }
        const size_t indent = row.find_first_not_of(" \t");
        if (indent > open.back().first && !open.back().second->empty())
            open.emplace_back(indent, &open.back().second->back().Below);
        while (indent < open.back().first)
            open.pop_back();
        if (indent != open.back().first || line.Words.empty())
            line.Fail("its indentation does not match any line above");
        open.back().second->push_back(std::move(line));
    }
    return top;
}

double Calculate(std::string_view sum, const RecipeNames& names, Random& chance)
{
    return Calculator(sum, names, chance).Whole();
}

std::string Resolve(std::string_view value, const RecipeNames& names, Random& chance)
{
    if (value.size() >= 2 && value.starts_with('"') && value.ends_with('"'))
        return std::string(value.substr(1, value.size() - 2));
    if (const auto named = names.find(value); named != names.end())
        return named->second;
    if (value.starts_with("pick(") && value.ends_with(')'))
    {
        const auto choices = piecesOf(value.substr(5, value.size() - 6), [](char letter) { return letter == ','; });
        if (choices.size() < 2)
            throw std::invalid_argument("pick needs a number and at least one choice");
        const double turn = std::floor(std::abs(Calculate(choices[0], names, chance)));
        return Resolve(Trim(choices[1 + static_cast<size_t>(std::fmod(turn, static_cast<double>(choices.size() - 1)))]),
                       names, chance);
    }
    // Sums are calculated here, where their names are known. A single word can be a caption, a colour or a name of
    // wiring.
    if (value.find_first_of("()*+%<>") == value.npos && value.find_first_of("-/") == value.npos)
        return std::string(value);
    try
    {
        return ToText(Calculate(value, names, chance));
    }
    catch (const std::invalid_argument&)
    {
        if (value.find('(') != value.npos)
            throw;
        return std::string(value);
    }
}

std::string Suggestion(std::string_view word, const std::vector<std::string>& known)
{
    const std::string* nearest = nullptr;
    size_t fewest = word.size() / 3 + 2;
    for (const std::string& other : known)
        if (const size_t edits = editsBetween(LowerCase(word), LowerCase(other)); edits < fewest)
            nearest = &other, fewest = edits;
    return nearest ? "; did you mean '" + *nearest + "'?" : "";
}

} // namespace tarnwick
