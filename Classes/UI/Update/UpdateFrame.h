// Downloads and unpacks a package of resources, then logs in again with the new files. It isn't used now,
// since no server offers such a package: `g_nResVersion` stays 0, and the package's address empty.
#pragma once

#include "Classes/Logic/Update/AssetsManagerEx.h"
#include "Classes/UI/Base/BaseFrame.h"

class D_Canvas;
class D_Image;
class D_Label;

class UpdateFrame : public BaseFrame, public AssetsManagerExDelegateProtocol {
public:
    UpdateFrame() : BaseFrame("update.xml") {}
    static UpdateFrame* Instance() { return single<UpdateFrame>(); }

    void InitPackageUrl(const std::string& address, const std::string& version);
    // Tries again after a failure.
    void ReLoad() { _initData(); }

    // Called at the start. Installed packages have a folder of their own, which comes first in the search
    // paths.
    static void Init();
    static void RemoveSearchPath();
    static void reset();  // deletes all installed packages

    void onError(ErrorCode code) override;
    void onProgress(int percent) override;
    void onSuccess() override;
    void onUpdateStatus(UpdateStatus status) override;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    AssetsManagerEx& getAssetsManager();
    void draw();  // draws the progress
    void _supportClick(D_Control*);

    UpdateStatus m_phase = Downloading;
    int m_percent = 0;          // progress of the present phase
    std::string m_backgrounds;  // the folder of the pictures in the device's language

    D_Canvas* m_support = nullptr;
    D_Image *m_background = nullptr, *m_progress = nullptr;
    D_Label *m_percentLabel = nullptr, *m_tipLabel = nullptr, *m_versionLabel = nullptr;
};
