// The window of one skin of the player's town. While it is open, the skin's music plays. The player can swap
// items for the skin, forever or for a few days, or use it.
#pragma once

#include <vector>

#include "Classes/UI/Base/FormBase.h"

struct T_SceneSkinData;

class SceneSkinAlertFrame : public FormBase {
public:
    SceneSkinAlertFrame() : FormBase("SceneSkinAlert.xml") {}
    static SceneSkinAlertFrame* Instance() { return single<SceneSkinAlertFrame>(); }

    void Show(int skin);                                // opens the window, unless the skin is unknown
    void ShowFor(const ScreenTarget& target) override;  // `id` is the skin

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;
    void _doClose() override;

private:
    using FormBase::Show;
    const T_SceneSkinData* skin() const;
    std::vector<const char*> buttons() const;  // paths of the buttons that the player can use for this skin

    int m_skin = 0;
};
