// Backs the home layouts up, and brings them back.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class D_Canvas;
class D_Label;

class CloudDataFrame : public FormBase {
public:
    CloudDataFrame() : FormBase("CloudData.xml") {}
    static CloudDataFrame* Instance() { return single<CloudDataFrame>(); }

    // Whether the player has a backup but nothing on this device; the window then offers to bring it back.
    bool CheckShow();
    void offer();  // if so
    // The server has told when that was. In the layout editor the offer may still come now.
    void lastBackupKnown();
    void Reflash();

protected:
    void _initUI() override;
    void _initData() override;
    void _closeClickEvt(D_Control* control) override;

private:
    void _clickEvt(D_Control* control);
    bool isBusy();

    struct Action {
        D_Canvas* canvas = nullptr;
        void show(const std::string& text, bool enabled);
    };
    Action m_upload, m_download;
    D_Label* m_text = nullptr;
    bool m_offers = false;
    bool m_mayOffer = false;  // there was nothing on this device when the editor opened
    int64_t m_user = 0;
};
