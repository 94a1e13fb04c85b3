namespace Everglow.PracticeServer;

/// <summary>What is on in the practice world, as the client reads it.</summary>
static class Feed
{
    /// <summary>Events count from today, so that some are always on.</summary>
    public static JObject Write(WorldData data, DateTime today)
    {
        string Time(int hours) => today.AddHours(hours).ToString("yyyy-MM-ddTHH:mm:ssZ");
        return new()
        {
            ["events"] = new JArray(data.Events.Select(news =>
            {
                var told = news.Copy();
                told.Remove("from");
                told.Remove("until");
                told.Remove("image");
                told["startUtc"] = Time(news.from);
                if (news.until is { } until) told["endUtc"] = Time(until);
                if (news.image is { } image) told["imageUrl"] = $"{data.Images}/{image}";
                return told;
            }))
        };
    }
}
