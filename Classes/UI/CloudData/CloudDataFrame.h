// The window that backs up the home layouts on the server, and restores them.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class D_Canvas;
class D_Label;

class CloudDataFrame : public FormBase {
public:
    CloudDataFrame() : FormBase("CloudData.xml") {}
    static CloudDataFrame* Instance() { return single<CloudDataFrame>(); }

    // Whether the player has a backup but no layouts on this device. Then the window offers to restore them.
    bool CheckShow();
    void offer();  // opens the window if `CheckShow` has returned true
    // The server has sent the time of the last backup. If the layout editor is open, the offer may appear
    // now.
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
    bool m_mayOffer = false;  // no layouts were on this device when the editor opened
    int64_t m_user = 0;
};
