#include "ui/SaveDataResetDialog.h"

namespace tarnwick
{

void SaveDataResetDialog::Describe(TypeOf<SaveDataResetDialog>& type)
{
    type.Field("SaveFileLabel", &SaveDataResetDialog::SaveFileLabel);
    type.Method("OnCloseButtonClicked", &SaveDataResetDialog::OnCloseButtonClicked);
}

void SaveDataResetDialog::Show(const std::vector<std::string>& corruptFiles)
{
    const char* separator = "";
    for (const std::string& file : corruptFiles)
    {
        SaveFileLabel->Text += separator + file;
        separator = ", ";
    }
    Self().SetActive(true);
}

} // namespace tarnwick
