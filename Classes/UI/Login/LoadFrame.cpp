#include "Classes/UI/Login/LoadFrame.h"

#include <algorithm>
#include <vector>

#include "Classes/Data/OwnTable.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/UI/Login/LoginFrame.h"
#include "Classes/UI/Login/StartParts.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using Tips = std::vector<uint32_t>;  // ids of texts

static OwnTable<Tips> tipTable("qz_data/Tips.xml", [](const Row& root, Tips& tips) {
    for (Row tip : root) tips.push_back(tip.u32("TxtID"));
});

void LoadFrame::_initUI() {
    BaseFrame::_initUI();
    find(m_support, "ChatCanvas");
    find(m_bar, "LoadCanvs.LoadProImg");
    find(m_percent, "LoadCanvs.LoadPreLabel");
    find(m_tipLabel, "LoadCanvs.TipLabel");
    find(m_version, "LoadCanvs.VersionLabel");
    onClick("ChatCanvas", openSupport, Silent);
    for (D_Label* label : {m_percent, m_tipLabel, m_version}) label->SetTTFColor({0, 0, 0});
}

void LoadFrame::_setText() {
    BaseFrame::_setText();
    labelSupport(m_support);
    m_support->setVisible(!IsVelmoraVersion() && !IsArial());
    m_version->SetText(versionLine());
}

// Shows another tip each time: first a random one, then the one that follows in the list.
void LoadFrame::_initData() {
    draw();
    const Tips& tips = *tipTable;
    if (tips.empty()) return;
    const int count = int(tips.size());
    m_tip = m_tip < 0 ? randomBetweenInt(count, 0) : (m_tip + 1) % count;
    m_tipLabel->SetTextId(tips[size_t(m_tip)]);
}

void LoadFrame::SetProgressCur(int progress) {
    m_progress = progress;
    if (IsShow()) draw();
}

void LoadFrame::draw() {
    const float ratio = m_maximum > 0 ? std::clamp(float(m_progress) / float(m_maximum), 0.f, 1.f) : 0.f;
    m_percent->SetText(engine::formatText("%d%%", int(ratio * 100)));
    m_bar->SetRatio(ratio, 1);
}

void LoadFrame::Close(bool animated) {
    if (!IsShow()) return;
    BaseFrame::Close(animated);
    LoginFrame::Instance()->CloseEx();
}
