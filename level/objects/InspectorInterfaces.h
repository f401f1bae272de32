#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

// What a component of a placed object may implement to have a say in how the editor shows and treats it.
namespace tarnwick
{

class Sprite;

/// One line of a drop-down list. Choosing it stores its value or, where it has none, its place in the list.
struct DropdownOptionData
{
    std::string Text;
    std::optional<int> IntValue;
    std::optional<std::string> StringValue;
    std::shared_ptr<Sprite> Picture;
};
inline DropdownOptionData DropdownIntOptionData(std::string text, int value)
{
    return {.Text = std::move(text), .IntValue = value};
}
inline DropdownOptionData DropdownStringOptionData(std::string text, std::string value)
{
    return {.Text = std::move(text), .StringValue = std::move(value)};
}
/// None, and each of these.
inline std::vector<DropdownOptionData> GetOptionsData(const std::vector<std::string>& values)
{
    std::vector<DropdownOptionData> options{DropdownStringOptionData("", "")};
    for (const std::string& value : values)
        options.push_back(DropdownStringOptionData(value, value));
    return options;
}

/// One switch of a list whose choices are stored in one text, with commas between them.
struct ToggleListOption
{
    std::string Value;
    std::string DisplayName;
};

class IDropdownOptions
{
public:
    virtual ~IDropdownOptions() = default;
    virtual std::vector<DropdownOptionData> GetDropdownOptions(const std::string& fieldName) = 0;
    /// Asked only of values that have one.
    virtual bool ShouldShowDropdownOptions(const std::string& fieldName) = 0;
    virtual bool HasDropDownForValue(const std::string& fieldName) = 0;
};

class IStringToggleList
{
public:
    virtual ~IStringToggleList() = default;
    virtual std::vector<ToggleListOption> GetOptions(const std::string& fieldName) = 0;
    virtual bool IsOptionSelected(const std::string& option, const std::string& fieldName) = 0;
    virtual bool HasOptions(const std::string& fieldName) = 0;
};

class ICustomHideFields
{
public:
    virtual ~ICustomHideFields() = default;
    virtual bool ShouldHideField(const std::string& fieldName) = 0;
};

class ILevelEditorDeleteListener
{
public:
    virtual ~ILevelEditorDeleteListener() = default;
    virtual void OnAboutToBeDeleted() = 0;
};

/// Told when the object's renderers got another skin, or theirs back after a selection.
class IOnMaterialChanged
{
public:
    virtual ~IOnMaterialChanged() = default;
    virtual void OnMaterialChanged() = 0;
};

} // namespace tarnwick
