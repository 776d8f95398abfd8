#include "Classes/UI/Base/NameBox.h"

#include <algorithm>

#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Languages.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Widgets/D_EditBox.h"
#include "engine/base/FormatText.h"

namespace {

constexpr int RecordBytes = 31;  // the servers store a name in 32 bytes, with a final zero

int bytesOfALetter() {
    switch (g_Lang) {
        case Language::Chinese:
        case Language::SimplifiedChinese:
        case Language::Japanese:
        case Language::Korean:
        case Language::Thai: return 3;
        case Language::Russian:
        case Language::Arabic: return 2;
        default: return 1;
    }
}

}  // namespace

void limitName(D_EditBox* box, int letters) {
    box->setInputMaxLength(RecordBytes);
    box->setMostLetters(letters);
    box->setDrawableOnly(true);
}

bool isName(const std::string& typed) { return typed.find_first_not_of(' ') != typed.npos; }

std::string nameHint(int letters) {
    return engine::formatText(GetTextInfo(Texts::UpToLetters),
                              std::min(letters, RecordBytes / bytesOfALetter()));
}
