// A field of the Sand Table that players take from each other: its owner, how long he has had it, its yield,
// and a button to attack him.
#pragma once

#include <string>
#include <vector>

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
    struct Row {
        uint32_t caption;  // the id of a text
        std::string value;
        const char* label = "ItemValueLabel";  // the control that shows the value
    };
    const SandTableField* field() const;  // null if the cell has no such field
    std::string ownerName() const;
    void showRows(const std::vector<Row>& rows);
    void showAttack();  // shows the button to attack, or how long the owner is still protected
    void attack();

    int m_cell = 0;
};
