// A window with a title and a text.
#pragma once

#include "Classes/UI/Base/FormBase.h"

enum E_InfoType {
    InfoHonour = 1,  // explains ribbons
    InfoGifts = 3,   // gifts from friends wait
    InfoCaller = 4,  // the caller gives title and text to `ShowText`
};

class InfoFrame : public FormBase {
public:
    InfoFrame() : FormBase("InfoFrame.xml") {}
    static InfoFrame* Instance() { return single<InfoFrame>(); }

    // `caller`, if there is one, is shown again afterwards.
    void Show(E_InfoType type, FormBase* caller = nullptr);
    void ShowText(const std::string& title, const std::string& text, FormBase* caller = nullptr);

protected:
    void _initUI() override;
    void _initData() override;
    void _closeClickEvt(D_Control*) override { closeToCaller(true); }

private:
    D_Label* m_pContentLabel = nullptr;
    E_InfoType m_eType = InfoHonour;
};
