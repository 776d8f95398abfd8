// A field of the sand table that belongs to whoever has taken it last: who that is, since when, and the way
// to take it from him.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class SandTableField;

class STL_SrResBuildFrame : public FormBase {
public:
    STL_SrResBuildFrame() : FormBase("STL_SrResBuild.xml") {}
    static STL_SrResBuildFrame* Instance() { return single<STL_SrResBuildFrame>(); }

    // The target's kind is the cell.
    void ShowFor(const ScreenTarget& target) override;
    // Once a second.
    void Update();
    // Something about this field has changed.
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
