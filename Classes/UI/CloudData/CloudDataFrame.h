// The window that backs up the home layouts on the server, and restores them.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class D_Canvas;
class D_Label;

class CloudDataFrame : public FormBase {
public:
    CloudDataFrame() : FormBase("CloudData.xml") {}
    static CloudDataFrame* Instance() { return single<CloudDataFrame>(); }

    // Called when the layout editor begins to open. Returns whether the player has a backup, but no layouts
    // on this device. If so, the window will offer to restore the backup.
    bool CheckShow();
    void offer();  // called when the layout editor is open: shows the window if `CheckShow` has returned true
    // Called when the server has sent the time of the last backup. If the layout editor is still open, the
    // window may offer the backup now.
    void lastBackupKnown();
    void Reflash();  // updates the window if it is open

protected:
    void _initUI() override;
    void _initData() override;
    void _closeClickEvt(D_Control* control) override;

private:
    void _clickEvt(D_Control* control);
    bool isBusy();  // whether a transfer is running. If so, the player is told to wait

    struct Button {
        D_Canvas* canvas = nullptr;
        void show(const std::string& text, bool enabled);
    };
    Button m_upload, m_download;
    D_Label* m_text = nullptr;
    bool m_mayOffer = false;  // no layouts were on this device when the editor opened
    bool m_offers = false;    // when it opens next, the window offers to restore the backup
    int64_t m_user = 0;       // the player who has seen the window last
};
