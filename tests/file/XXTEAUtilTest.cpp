#include "tests/support/Packing.h"

#include <gtest/gtest.h>

namespace cc {

namespace {

std::span<const std::uint8_t> bytes(std::string_view text)
{
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

Data unpack(const std::string& file) { return XXTEAUtil::getInstance()->uncompress("test", Data(bytes(file))); }

}

TEST(Xxtea, MatchesAKnownCiphertext)
{
    std::uint32_t words[2] = {};
    xxtea_encipher(words, {});
    EXPECT_EQ(words[0], 0x053704ABu);
    EXPECT_EQ(words[1], 0x575D8C80u);
}

TEST(Xxtea, DecryptsItsOwnCiphertext)
{
    const std::string key = "0123456789";
    for (int length : {1, 3, 4, 5, 16, 1000}) {
        const std::string text(length, 'x');
        const Data cipher = xxtea_encrypt(bytes(text), key);
        EXPECT_EQ(cipher.getSize(), (length + 3) / 4 * 4 + 4);
        EXPECT_EQ(xxtea_decrypt(cipher.bytes(), key).text(), text);
        EXPECT_EQ(xxtea_decrypt(cipher.bytes(), key + std::string(6, '\0') + "beyond").text(), text);
        EXPECT_TRUE(xxtea_decrypt(cipher.bytes(), "another").isNull());
        for (std::size_t cut : {0, 1, 4, 7}) EXPECT_TRUE(xxtea_decrypt(cipher.bytes().first(cut), key).isNull());
    }
    EXPECT_EQ(xxtea_encrypt({}, key).text(), std::string(4, '\0'));
}

TEST(XXTEAUtil, DetectsAndDecryptsSignedFiles)
{
    auto* util = XXTEAUtil::getInstance();
    const std::string file = test::signedWith("SIGN", "key", "hello");
    EXPECT_FALSE(util->isXXTEA(bytes(file)));
    util->setXXTEAKeyAndSign("key", "SIGN");
    EXPECT_EQ(util->getKey(), "key");
    EXPECT_TRUE(util->isXXTEA(bytes(file)));
    EXPECT_EQ(util->decrypt(bytes(file)).text(), "hello");
    EXPECT_FALSE(util->isXXTEA(bytes("SIG")));
    EXPECT_TRUE(util->decrypt(bytes("SIGN1234")).isNull());

    for (int i = 0; i < 2; ++i) util->addCompressedFileExtension("lua");
    EXPECT_EQ(util->compressedExtensions, std::vector<std::string>{"lua"});
    util->clearCompressedFileExtensions();

    util->setXXTEAKeyAndSign("key", "");
    EXPECT_FALSE(util->isXXTEA(bytes(file)));
    EXPECT_EQ(util->getKey(), "");
}

TEST(XXTEAUtil, DecompressesValidFilesAndKeepsOthersUnchanged)
{
    const std::string text = "some text, some text, some text", whole = test::packed(text);
    std::string damaged = whole, wrongSum = whole;
    damaged[8] ^= 0x55;
    wrongSum.back() ^= 1;
    const std::string rows[][3] = {
        {"whole", whole, text},
        {"says too little", test::packed(text, 9), text.substr(0, 9)},
        {"says too much", test::packed(text, 4000000000), text},
        {"of nothing", test::packed(""), ""},
        {"cut", whole.substr(0, whole.size() - 8), whole.substr(0, whole.size() - 8)},
        {"only a header", whole.substr(0, 8), whole.substr(0, 8)},
        {"less than a header", whole.substr(0, 7), whole.substr(0, 7)},
        {"damaged", damaged, damaged},
        {"with a wrong sum", wrongSum, wrongSum},
        {"plain", text, text},
        {"empty", "", ""},
    };
    for (auto& [what, file, content] : rows) EXPECT_EQ(unpack(file).text(), content) << what;
}

}
