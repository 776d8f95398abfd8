// A window with a title and a text.
#pragma once

#include "Classes/UI/Base/FormBase.h"

// `InfoCaller`: the caller gives title and text to `ShowText`.
enum E_InfoType { InfoHonour = 1, InfoGifts = 3, InfoCaller = 4 };

class InfoFrame : public FormBase {
public:
    InfoFrame() : FormBase("InfoFrame.xml") {}
    static InfoFrame* Instance() { return single<InfoFrame>(); }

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
