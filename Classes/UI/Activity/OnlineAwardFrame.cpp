#include "Classes/UI/Activity/OnlineAwardFrame.h"

#include "Classes/Data/Row.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/ActivityMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"

namespace {
enum : uint32_t { TextNotYet = 31683 };

// What is said of each step, in the order of the table.
const std::vector<uint32_t>& steps() {
    static const std::vector<uint32_t> texts = [] {
        std::vector<uint32_t> all;
        auto document = Tinyxml_loader::LoadTiXmlCodument("qz_data/OnlineAward.xml");
        for (Row row : Row(document ? document->RootElement() : nullptr)) all.push_back(row.u32("TextID"));
        return all;
    }();
    return texts;
}

// Only the partner's edition counts the time and asks for the award.
void RespGainOnlineAward(const MSG_RESP_GAINONLINEAWARD& m) {
    enum { Taken = 0, NotYet = 1, Refused = 2 };
    if (m.result == NotYet) say(TextNotYet);
    if (m.result == Refused) say(Texts::NoHeroPlace);
    const int taken = m.step - (m.runs != 1);
    if (m.result == Taken && taken >= 0 && size_t(taken) < steps().size())
        OnlineAwardFrame::Instance()->Show(GetTextInfo(steps()[size_t(taken)]));
}

}  // namespace

void OnlineAwardFrame::Show(const std::string& text) {
    FormBase::Show();
    setText("CanvasMain.ContentCanvs.TxtLabel", text);
}

void OnlineAwardFrame::_initUI() {
    FormBase::_initUI();
    onClick("CanvasMain.StepBtn", [this] { Close(true); });
}

void OnlineAwardFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Reward));
    setText("CanvasMain.StepBtn.Label", Texts::GotIt);
}

void InstallOnlineAward() {
    Screens::add("OnlineAwardFrame", [] { return OnlineAwardFrame::Instance(); });
    Messages::on<MSG_RESP_GAINONLINEAWARD>(RespGainOnlineAward);
}
