// A field of the Sand Table that players take from each other: its owner, how long he has had it, its yield,
// and a button to attack him.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class SandTableField;

class STL_SrResBuildFrame : public FormBase {
public:
    STL_SrResBuildFrame() : FormBase("STL_SrResBuild.xml") {}
    static STL_SrResBuildFrame* Instance() { return single<STL_SrResBuildFrame>(); }

    // `target.id` is the cell.
    void ShowFor(const ScreenTarget& target) override;
    // Shows the field's owner, for how long he has had it, its level and its yield.
    void Update();
    // Updates the window if it shows this field.
    void Reflash(const SandTableField& field);
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    const SandTableField* field() const;
    void showRow(size_t row, uint32_t caption, const std::string& value,
                 const char* label = "ItemValueLabel");
    void showAttack();
    void attack();

    int m_cell = 0;
};
