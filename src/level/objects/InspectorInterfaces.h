#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

// Interfaces that a component of a placed object can implement to influence how the editor shows and treats it.
namespace tarnwick
{

class Sprite;

/// One item of a drop-down list. Selecting it stores its value, or its index if it has none.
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
/// An empty option, followed by each of these values.
inline std::vector<DropdownOptionData> GetOptionsData(const std::vector<std::string>& values)
{
    std::vector<DropdownOptionData> options{DropdownStringOptionData("", "")};
    for (const std::string& value : values)
        options.push_back(DropdownStringOptionData(value, value));
    return options;
}

/// One toggle of a list whose selected options are stored in a single string, separated by commas.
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
    /// Called only for values that have a drop-down.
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

/// Notified when the object's renderers have got another skin, or their own materials back after a selection.
class IOnMaterialChanged
{
public:
    virtual ~IOnMaterialChanged() = default;
    virtual void OnMaterialChanged() = 0;
};

} // namespace tarnwick
