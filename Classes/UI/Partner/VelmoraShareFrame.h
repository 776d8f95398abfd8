// A card with a picture of the battle, which the player shares in the partner's apps.
#pragma once

#include <string>
#include <vector>

#include "Classes/UI/Base/FormBase.h"

// The ways in which the partner's apps share something. The numbers are the apps' own, for
// `PlatformImpl::KXShare` and the functions beside it.
namespace ShareKind {
constexpr const char *InMessenger = "2", *InChat = "0", *Flaunt = "1";
}

// Collects the results of sharing. `ShareCompleted` handles those that have arrived since its last call.
class IVelmoraShare {
public:
    virtual ~IVelmoraShare();
    void SetShareCompleted(uint8_t result) { m_results.push_back(result); }
    void ShareCompleted();
    virtual void ReSetShareAll() { m_results.clear(); }  // forgets the results

    static IVelmoraShare* current();  // the receiver of results; null: there is none

protected:
    virtual void DoShareCompleted(const std::vector<uint8_t>& results) = 0;
    void receive();  // makes this object the receiver of results

private:
    std::vector<uint8_t> m_results;
};

class VelmoraShareFrame : public FormBase, public IVelmoraShare {
public:
    VelmoraShareFrame() : FormBase("VelmoraShare.xml") {}
    static VelmoraShareFrame* Instance() { return single<VelmoraShareFrame>(); }

    // `words`: the text to share. `stars`: the stars of the victory, from 1 to 3. The card shows both, and
    // also the screen behind this window, without the buttons of `opener`.
    void Show(const std::string& words, int stars, BaseFrame* opener);
    void ReSetShareAll() override;  // also enables the buttons again
    void LoadFrame() override { ShareCompleted(); }

protected:
    void _initUI() override;
    void _initData() override;
    void DoShareCompleted(const std::vector<uint8_t>&) override {}

private:
    using FormBase::Show;
    void _screenshot();
    void saveCard();
    void share(const std::string& button);  // `button`: one of `buttons`

    std::string m_words;
    int m_stars = 1;
    BaseFrame* m_opener = nullptr;
};
