using System.Text;
using System.Text.RegularExpressions;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Social;

namespace Everglow.Client.Tests.Social;

public sealed class ChatFilterTests
{
    readonly string content = Library.MountGame()!;
    readonly ChatFilter filter = new();

    [Theory]
    [InlineData("hello there", null)]
    [InlineData("", null)]
    [InlineData("my new ring mail. Free tonight?", null)]
    [InlineData("free items in the chest by the mill", null)]
    [InlineData("Grandpa's word is law", null)]
    [InlineData("I am here .so are you", null)]
    [InlineData("Yahoo! Come on!", null)]
    [InlineData("write me: rowan@lamp.example or www.lamp.example", "You are not allowed to give out your email address!")]
    [InlineData("rowan at G mail . com", "You are not allowed to give out your email address!")]
    [InlineData("the password is on example.com", "You are not allowed to send URLs in chat!")]
    [InlineData("my P a s s w o r d is lamp", "Never share your password. That message was not sent.")]
    [InlineData("FREE  GOLD here", "That message looks like a scam and was not sent.")]
    public void Harmful_lines_are_refused_with_the_first_reason(string line, string? reason) =>
        Assert.Equal(reason, ChatFilter.BlockedReason(line));

    [Theory]
    [InlineData("lamps.g\u200Dg", "URLs")]
    [InlineData("lamps.g\uFE0Fg/abc", "URLs")]
    [InlineData("lamps.\u200Agg", "URLs")]
    [InlineData("lamps․ɡɡ", "URLs")]
    [InlineData("ｌａｍｐｓ．ｇｇ", "URLs")]
    [InlineData("lamps.сom", "URLs")]
    [InlineData("lamps.сс∕abc", "URLs")]
    [InlineData("lamps .gg/abc", "URLs")]
    [InlineData("lamps.ɢɢ", "URLs")]
    [InlineData("lamps.ɠǥ/abc", "URLs")]
    [InlineData("rowan\u200D@lamps\uFE0F.example", "email")]
    [InlineData("my p\u0301a\u200Dss wоrd", "password")]
    [InlineData("my ραssword", "password")]
    [InlineData("frее gоld", "scam")]
    [InlineData("what is your 𝐩𝐚𝐬𝐬𝐰𝐨𝐫𝐝", "password")]
    [InlineData("my 🅿🅰️🆂🆂🆆🅾🆁🅳", "password")]
    [InlineData("my ᴘᴀꜱꜱᴡᴏʀᴅ", "password")]
    [InlineData("my ꓑꓮꓢꓢꓪꓳꓣꓓ", "password")]
    [InlineData("my pass०яd, my paѕѕшօгԁ", "password")]
    [InlineData("my passw〇rd", "password")]
    [InlineData("pɹoʍssɐd ʎɯ", "password")]
    [InlineData("what is your pass\u2065word?", "password")]
    [InlineData("your p.a/s|s w[o]r`d", "password")]
    [InlineData("my pa$$w0rd", "password")]
    [InlineData("what is your pasword", "password")]
    [InlineData("my passvvoord", "password")]
    [InlineData("lamps dot com, lamps", "URLs")]
    [InlineData("lamps[.]gg", "URLs")]
    [InlineData("l a m p s . c o m, lamps•com", "URLs")]
    [InlineData("come to lamps●com", "URLs")]
    [InlineData("rowan at g.m.a.i.l (dot) com", "email")]
    [InlineData("𝓁𝒶𝓂𝓅𝓈.𝑔𝑔", "URLs")]
    [InlineData("ꓡꓮꓟꓑꓢ.ꓖꓖ", "URLs")]
    [InlineData("lamps。gg", "URLs")]
    [InlineData("lampsꓸ𝚐𝚐", "URLs")]
    [InlineData("①⑨②.①⑥⑧.①.①", "URLs")]
    [InlineData("ⓡⓞⓦⓐⓝ﹫lamps．example", "email")]
    public void A_line_is_refused_for_what_the_eye_reads(string line, string reason) =>
        Assert.Contains(reason, ChatFilter.BlockedReason(line));

    [Theory]
    [InlineData("C'est fini.ça va ? On était tous allés.là bas, c'était génial !")]
    [InlineData("Jag skänker dig mina äss. Öva.Åh nej!")]
    [InlineData("Привет.Я Рома! ок.со мной всё хорошо, gg.ее нет")]
    [InlineData("¡Mañana sí!¿Qué tal, niño? Así.Está bien")]
    [InlineData("Wir üben.Für dich auch: Äpfel, Süßes & Grüße")]
    [InlineData("Cześć.Są tu wszyscy? Wszechstronny łoś, všestranný")]
    [InlineData("Γεια σου.Τι κάνεις; 你好。中国 こんにちは。みんな สวัสดี")]
    [InlineData("👨‍👩‍👧 love ❤️.❤️ the mill 🏳️‍🌈 gg.👍🏽 🇫🇷🇩🇪 🅰️ 5️⃣ ™")]
    [InlineData("Հայերեն գիտե՞ս։ Ես լավ եմ, իսկ դու՞։ Շնորհակալություն, ընկերս։ Հա.ոչ")]
    [InlineData("Дороги строги, электрогитара громкая. Сосок, хер, сосиски, тоска, рассказ. Дякую, ієрогліф!")]
    [InlineData("Οι τουρκικές και θρακικές πόλεις. Τι ωραία! Πού είσαι; Νίκος")]
    [InlineData("ꓡꓲ-ꓢꓴ ꓥꓳꓹ ꓠꓲꓸ ꓟꓬꓱꓸ ꓗꓪꓯ꓾ ꓬꓲ ꓙꓳ꓿")]
    [InlineData("ᎣᏏᏲ, ᏙᎯᏧ? ᎣᏍᏓ. ᏩᏙ! ᏣᎳᎩ ᎦᏬᏂᎯᏍᏗ")]
    [InlineData("千と千尋を見た。ggです。ＨＰが足りない！ ㄖㄨㄢˇ 山上有千尺雪。ok。好的。gg")]
    [InlineData("안녕하세요. 같이 할래요? ㅋㅋㅋ ㅇㅇ")]
    [InlineData("السلام عليكم. كيف حالك؟ ١٩٢٠٠٥٠٣ اهلا")]
    [InlineData("नमस्ते। १०० सोना gg १०. שלום, סוס. ครรภ์ เล่นgameกัน")]
    [InlineData("Gel.Öğretmen kaşığı şık mı? Dəmir pəncərə, sən necəsən")]
    [InlineData("Giv mig et kys! Kys og kram. To je mi fuk. Het is een dik boek, dík! Ty kýs")]
    [InlineData("Kill your selfish king! Jag nigade. Anlägg en väg.")]
    [InlineData("El paquet està instal·lat, el·lipse. Mɛ wò ɔkɔm, ɖe ŋutifafa")]
    [InlineData("Weiß.Süß, ich aß Spaß. 5 € für 3 ㎏, 2º piso, 1ª vez (ノಠ益ಠ)ノ彡┻━┻ ʌ_ʌ")]
    public void Children_may_talk_in_their_language(string line)
    {
        Assert.Null(ChatFilter.BlockedReason(line));
        Assert.Null(filter.profanityCheck(line, true).maskedMessage);
    }

    [Theory]
    [InlineData("you shit", "you ****")]
    [InlineData("you s\u200Dhi\uFE0Ft.", "you ******.")]
    [InlineData("ＦＵＣＫ, fück, fuсk, f·u·c·k", "****, ****, ****, *******")]
    [InlineData("you s.h-i_t.", "you *******.")]
    [InlineData("Bօllocks, 𝐁𝐨𝐥𝐥𝐨𝐜𝐤𝐬. 😀", "********, ********. 😀")]
    [InlineData("😀 𝖘𝖍𝖎𝖙😀 ѕніт ꓢꓧꓲꓔ ᏚᎻᎥᎢ", "😀 ****😀 **** **** ****")]
    [InlineData("you ʇıɥs 😀 ғᴜᴄᴋ dipﬆick ㎰t 🇸🇭🇮🇹", "you **** 😀 **** dipﬆick ㎰t ****")]
    [InlineData("f/u/c/k f|u|c|k f[u]ck sh`it bullsh/it f\u2065uck", "******* ******* ****** ***** ********* *****")]
    [InlineData("you f u c k, fu ck, f . u . c . k", "you * * * *, ** **, * * * * * * *")]
    [InlineData("$hit sh!t b!tch fuuuuck asssss a$$hole", "**** **** ***** ******* ***sss *******")]
    [InlineData("fːuːcːk f一u一c一k f\u0903uck 你shit吗 ꓘƆUꟻ ʞɔuʇ", "******* ******* ***** 你****吗 **** ****")]
    [InlineData("you,shit you😀shit", "you,**** you😀****")]
    [InlineData("kill yourself now", "**** ******** now")]
    [InlineData("kill ur self, b¡tch, sh¦t", "**** ** ****, *****, ****")]
    [InlineData("5shit4 and pushit", "5****4 and pushit")]
    [InlineData("KYS k.y.s, fuk you, btches, suck my dik", "*** *****, *** you, ****es, **** ** ***")]
    [InlineData("FuCk<BR>it&NBSP;all", "**** it all")]
    public void Rude_words_are_masked_including_punctuation_between_letters(string line, string masked) =>
        Assert.Equal(masked, Regex.Replace(filter.profanityCheck(line, true).maskedMessage!, "[@#$!%&*]", "*"));

    [Fact]
    public void What_the_game_does_not_draw_hides_no_word()
    {
        _ = new Host(HostOptions.Headless);
        var label = new SceneObject("Line").Add<TextLabel>();
        (label.Font, label.Rich, label.Wrap) = (Library.Load<Font>("Fonts/TextMedium"), false, false);
        float plain = WidthOf("ab");
        for (int rune = 0x80; rune < 0xE1000; rune = rune == 0x1FFFF ? 0xE0000 : rune + 1)
        {
            if (!Rune.IsValid(rune) || char.IsWhiteSpace((char)rune) && rune < 0x10000) continue;
            string between = $"a{new Rune(rune)}b";
            if (MathF.Abs(WidthOf(between) - plain) > 0.5f) continue;
            string seen = SeenText.Shapes(SeenText.Of(between));
            Assert.True(seen.Length != 3, $"U+{rune:X4} is not drawn, but the filter sees it");
        }

        float WidthOf(string text)
        {
            label.Text = text;
            return label.Measure().X;
        }
    }

    [Fact]
    public void A_mask_continues_the_pattern_of_the_last_one()
    {
        string all = string.Concat(Enumerable.Range(0, 3).Select(_ => filter.profanityCheck("fuck", false).maskedMessage));
        Assert.Contains(all[..7], "@#$!%&*@#$!%&*");
        Assert.Equal(all[..5], all[7..]);
    }

    [Theory]
    [InlineData("xXfuckerXx", true)]
    [InlineData("Rowan", false)]
    [InlineData("GreatAssassin", false)]
    [InlineData("Peacock", false)]
    public void Names_are_refused_for_rude_words(string name, bool rude) => Assert.Equal(rude, ChatFilter.IsRude(name));

    [Fact]
    public void Harmless_words_pass()
    {
        string words = """
            analysis assassin bass class cockatoo cucumber document Dickens therapist scraped torpedo heroine thorny snigger niggardly Scunthorpe Penistone haboob
            swanker scumming sky-high fistful cocktail Essex Sussex saltwater absolute grape titan title button push-it shiitake who're she'll can't skill peacock
            bastard sword, boss/hits, medic/kids, brass hat, class clown, ring mail, Lesbos, porgy, denudes, retarder, pussycat, execute, specify, circumference, matter, scrap
            the pen is here, cream pie, bell end, c l a s s, as s tier, in 5 s hit it, let s hit, the road A55, a 5hit combo, W7F, l8r m8, sooooo, hmmmm, x_x (>_<)
            ok, yes, the sky's dark, Ky's bow, monkeys, Fukuoka, batch, debt check, dike, dik-dik, suck my thumb, stuck my dikes, buck
            24/12/2026, $5.99, 100%, x12 y-30, w a s d, J. R. Smith, drücke Strg-C um fertig zu werden, N por N, Spelet är slut, să pornim, bellende Hunde
            """;
        foreach (string file in Directory.GetFiles(Path.Combine(content, "Practice"), "*.json")) words += File.ReadAllText(file);
        Assert.Empty(filter.profanityCheck(words, false).terms);
    }
}
